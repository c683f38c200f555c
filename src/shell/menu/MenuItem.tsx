import { useRouter } from 'expo-router';

import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { useInSight } from '@/kit/useInSight';

import { moduleNote } from './moduleNote';
import type { ShellModule } from './modules';
import { isModuleActive } from './navigation';
import { openModule } from './openModule';
import { useShellUi } from './shellUi';
import { SoonPill } from './SoonPill';

/** A module inside a section of the sidebar, or in the menu beside it. */
export function MenuItem({ module, path }: { module: ShellModule; path: string }) {
  const router = useRouter();
  const colors = useThemeColors();
  const setFlyout = useShellUi((ui) => ui.setFlyout);
  const selected = isModuleActive(module, path);
  const row = useInSight(selected);
  const open = () => {
    setFlyout(null);
    openModule(router, module, true);
  };
  return (
    <Tappable
      ref={row}
      accessibilityLabel={module.label}
      also={[moduleNote(module)]}
      chosen={selected}
      onPress={open}
      feedback={selected ? 'none' : { backgroundColor: colors['color-brand-muted'] }}
      style={{
        minHeight: 40,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 8,
        paddingHorizontal: 12,
        borderRadius: 8,
        backgroundColor: selected ? colors['color-brand-soft'] : 'transparent',
      }}
    >
      <Text
        size={13}
        weight={selected ? 'semibold' : 'regular'}
        color={selected ? 'color-brand-strong' : 'color-text-muted'}
        numberOfLines={linesOf(1)}
        maxFontSizeMultiplier={1.3}
        style={{ flex: 1 }}
      >
        {module.label}
      </Text>
      {module.href === undefined && <SoonPill />}
    </Tappable>
  );
}
