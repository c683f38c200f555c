import { View } from 'react-native';

import type { ImportIssue } from '@/client/products/productImport';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { fmt } from '@/rules/fmt';

import { issueLine } from './issueLine';

const SHOWN = 15;

interface ImportIssuesProps {
  title: 'Errors' | 'Warnings';
  issues: readonly ImportIssue[];
}

export function ImportIssues({ title, issues }: ImportIssuesProps) {
  const colors = useThemeColors();
  const tone = title === 'Errors' ? 'danger' : 'warning';
  if (issues.length === 0) return null;
  return (
    <View style={{ gap: 6, padding: 12, borderRadius: 10, backgroundColor: colors[`color-${tone}-soft`] }}>
      <Text size={13} weight="bold" color={`color-${tone}`}>
        {`${title} (${fmt.count(issues.length)})`}
      </Text>
      {issues.slice(0, SHOWN).map((issue, index) => (
        <Text key={index} size={12.5}>
          {issueLine(issue)}
        </Text>
      ))}
    </View>
  );
}
