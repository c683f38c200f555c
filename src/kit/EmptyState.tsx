import type { IconType } from './IconType';
import { StatusArea } from './StatusArea';
import { Text } from './Text';
import { useThemeColor } from './theme/tokens';

export function EmptyState({
  icon: Icon,
  title,
  subtitle = '',
}: {
  icon?: IconType;
  title: string;
  subtitle?: string;
}) {
  const faint = useThemeColor('color-text-subtle');
  return (
    <StatusArea>
      {Icon && <Icon size={34} color={faint} />}
      <Text size={16} weight="bold" style={{ textAlign: 'center' }}>
        {title}
      </Text>
      {subtitle !== '' && (
        <Text color="color-text-subtle" style={{ textAlign: 'center' }}>
          {subtitle}
        </Text>
      )}
    </StatusArea>
  );
}
