import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ScanBarcode from 'lucide-react-native/icons/scan-barcode';
import type { ReactNode } from 'react';
import { PixelRatio, View, type TextInputProps } from 'react-native';

import type { IconType } from '@/kit/IconType';
import { areLettersHuge } from '@/kit/letters';
import { SearchField } from '@/kit/picker/SearchField';
import { useShellLayout } from '@/kit/shellLayout';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { useRoomForColumns } from '@/kit/useRoomForColumns';

import { FilterTag, type FilterTagProps } from './FilterTag';
import { Segments, type SegmentsProps } from './Segments';

export interface Search {
  value: string;
  onChange: (text: string) => void;
  onClear: () => void;
  placeholder: string;
  autoCapitalize?: TextInputProps['autoCapitalize'];
  onScan?: () => void;
}

interface Picker {
  /** Without an icon there is no button. */
  icon?: IconType;
  label: string;
  onPress: () => void;
  a11y: string;
  active: boolean;
  expanded?: boolean;
}

export interface ListingToolsProps {
  search?: Search;
  picker?: Picker;
  segments?: Omit<SegmentsProps, 'inline'>;
  /** Any controls, shown beside the search. */
  filters?: ReactNode;
  tags?: readonly FilterTagProps[];
}

/** The search and the filters above a list. */
export function ListingTools({ search, picker, segments, filters, tags }: ListingToolsProps) {
  const inline = useRoomForColumns() && segments !== undefined && !areLettersHuge();
  const wraps = inline || Boolean(filters) || hasLargeLetters();
  return (
    <>
      {(search || picker || wraps) && (
        <View style={{ flexDirection: 'row', flexWrap: wraps ? 'wrap' : 'nowrap', alignItems: 'center', gap: 8 }}>
          {search && <SearchBox {...search} minWidth={wraps ? 240 : 0} />}
          {picker?.icon && <PickerButton {...picker} icon={picker.icon} />}
          {inline && <Segments {...segments} inline />}
          {filters}
        </View>
      )}
      {segments && !inline && <Segments {...segments} />}
      {tags && tags.length > 0 && (
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
          {tags.map((tag) => (
            <FilterTag key={tag.label} {...tag} />
          ))}
          {/* A search on the device has no tag. */}
          <Tappable hitSlop={12} onPress={() => [search, ...tags].forEach((narrowing) => narrowing?.onClear())}>
            <Text size={12} weight="semibold" color="color-text-muted">
              Clear all
            </Text>
          </Tappable>
        </View>
      )}
    </>
  );
}

/** Then a phone has no room for a search and a button side by side. */
function hasLargeLetters(): boolean {
  return PixelRatio.getFontScale() > 1.15;
}

const SCAN_REACH = { top: 12, bottom: 12, left: 4, right: 16 };

function SearchBox({
  value,
  onChange,
  onClear,
  placeholder,
  autoCapitalize = 'none',
  onScan,
  minWidth,
}: Search & { minWidth: number }) {
  const colors = useThemeColors();
  return (
    <SearchField
      value={value}
      onChangeText={onChange}
      onClear={onClear}
      placeholder={placeholder}
      autoCapitalize={autoCapitalize}
      style={{ flex: 1, minWidth }}
    >
      {onScan && (
        <Tappable accessibilityLabel="Scan barcode" hitSlop={SCAN_REACH} onPress={onScan} style={{ marginLeft: 4 }}>
          <ScanBarcode size={20} color={colors['color-text-muted']} />
        </Tappable>
      )}
    </SearchField>
  );
}

function PickerButton({ icon: Icon, label, onPress, a11y, active, expanded }: Picker & { icon: IconType }) {
  const colors = useThemeColors();
  const { tablet } = useShellLayout();
  const ink = active ? 'color-brand-strong' : 'color-text';
  const compact = !tablet && !hasLargeLetters();
  return (
    <Tappable
      accessibilityLabel={a11y}
      aria-expanded={expanded}
      onPress={onPress}
      style={{
        minHeight: 44,
        flexGrow: tablet || compact ? 0 : 1,
        maxWidth: tablet || compact ? '44%' : undefined,
        flexDirection: compact ? 'column' : 'row',
        alignItems: 'center',
        justifyContent: 'center',
        gap: compact ? 2 : 6,
        paddingHorizontal: compact ? 8 : 12,
        borderRadius: 8,
        borderWidth: 1,
        borderColor: colors[active ? 'color-brand' : 'color-input-border'],
        backgroundColor: colors[active ? 'color-brand-soft' : 'color-input-bg'],
      }}
    >
      <Icon size={15} color={colors[ink]} />
      <Text size={compact ? 11 : 13} weight="medium" color={ink} numberOfLines={1} style={{ flexShrink: 1 }}>
        {label}
      </Text>
      {!compact && <ChevronDown size={14} color={colors['color-text-subtle']} />}
    </Tappable>
  );
}
