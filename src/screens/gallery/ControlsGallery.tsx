import Ban from 'lucide-react-native/icons/ban';
import Package from 'lucide-react-native/icons/package';
import Plus from 'lucide-react-native/icons/plus';
import Printer from 'lucide-react-native/icons/printer';
import { useState } from 'react';

import { ActionButton } from '@/kit/controls/ActionButton';
import { Button } from '@/kit/controls/Button';
import { Chip } from '@/kit/controls/Chip';
import { SegmentedControl } from '@/kit/controls/SegmentedControl';
import { useThemeColors } from '@/kit/theme/palette';

import { Exhibit, Shelf } from './Shelf';

const VARIANTS = ['primary', 'strong', 'success', 'danger', 'secondary', 'ghost', 'outline'] as const;
const TONES = ['neutral', 'danger', 'warning', 'success'] as const;

export function ControlsGallery() {
  const { info, textMuted } = useThemeColors();
  const [method, setMethod] = useState<'pin' | 'password'>('pin');
  const [period, setPeriod] = useState('30');
  const [picked, setPicked] = useState('neutral');
  return (
    <Shelf>
      <Exhibit row title="Button">
        {VARIANTS.map((variant) => (
          <Button key={variant} variant={variant} label={variant} />
        ))}
      </Exhibit>
      <Exhibit row title="Button: small, with an icon">
        {VARIANTS.map((variant) => (
          <Button key={variant} variant={variant} size="sm" icon={Plus} label={variant} />
        ))}
      </Exhibit>
      <Exhibit row title="Button: busy and disabled">
        {VARIANTS.map((variant) => (
          <Button key={variant} loading variant={variant} label={variant} />
        ))}
        <Button disabled label="Disabled" />
        <Button disabled variant="outline" icon={Plus} label="Disabled" />
      </Exhibit>
      <Exhibit title="Button: full width">
        <Button full icon={Package} label="Receive the delivery" />
        <Button
          full
          variant="secondary"
          label="A label that is too long for a phone is cut at the end of its only line"
        />
      </Exhibit>
      <Exhibit row title="ActionButton">
        <ActionButton label="Print" icon={Printer} />
        <ActionButton label="New" icon={Plus} variant="primary" />
        <ActionButton label="Void" icon={Ban} variant="danger" />
        <ActionButton label="Next" />
        <ActionButton disabled label="Prev" />
        <ActionButton iconOnly label="Print a copy" icon={Printer} />
        <ActionButton iconOnly label="Add" icon={Plus} variant="primary" />
        <ActionButton iconOnly label="Remove" icon={Ban} variant="danger" />
      </Exhibit>
      <Exhibit row title="Chip">
        {TONES.map((tone) => (
          <Chip key={tone} dot tone={tone} label={tone} selected={picked === tone} onPress={() => setPicked(tone)} />
        ))}
        <Chip dot selected tint={info} label="with a tint" />
        <Chip icon={<Package size={14} color={textMuted} />} label="with an icon" />
        <Chip disabled label="disabled" />
      </Exhibit>
      <Exhibit row title="Chip: solid while active, with a count">
        {TONES.map((tone, index) => (
          <Chip key={tone} solidActive dot tone={tone} label={tone} count={index * 12} />
        ))}
        <Chip solidActive dot selected label="selected" count={7} />
        <Chip dot selected label="selected" count={0} />
      </Exhibit>
      <Exhibit title="SegmentedControl">
        <SegmentedControl
          options={[
            { value: 'pin', label: 'PIN' },
            { value: 'password', label: 'Password' },
          ]}
          value={method}
          onChange={setMethod}
        />
        <SegmentedControl
          gap={4}
          options={['7', '30', '90'].map((days) => ({ value: days, label: `${days} days` }))}
          value={period}
          onChange={setPeriod}
        />
      </Exhibit>
    </Shelf>
  );
}
