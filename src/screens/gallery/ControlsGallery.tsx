import Ban from 'lucide-react-native/icons/ban';
import Package from 'lucide-react-native/icons/package';
import Plus from 'lucide-react-native/icons/plus';
import Printer from 'lucide-react-native/icons/printer';
import { useState } from 'react';

import { ActionButton } from '@/kit/controls/ActionButton';
import { Button } from '@/kit/controls/Button';
import { Chip } from '@/kit/controls/Chip';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { useThemeColors } from '@/kit/theme/palette';

import { Exhibit, Shelf } from './Shelf';

const VARIANTS = ['primary', 'strong', 'success', 'danger', 'secondary', 'ghost', 'outline'] as const;
const TONES = ['neutral', 'danger', 'warning', 'success'] as const;

const TERMS = ['Cash on delivery', 'Net 7', 'Net 15', 'Net 30', 'Net 60', 'Net 90'];

export function ControlsGallery() {
  const { info, textMuted } = useThemeColors();
  const [method, setMethod] = useState<'pin' | 'password'>('pin');
  const [level, setLevel] = useState('view');
  const [terms, setTerms] = useState('Net 30');
  const [type, setType] = useState('physical');
  const [payment, setPayment] = useState('cash');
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
      <Exhibit title="ChoiceGroup">
        <ChoiceGroup
          label="Sign in with"
          options={[
            { value: 'pin', label: 'PIN' },
            { value: 'password', label: 'Password' },
          ]}
          value={method}
          onChange={setMethod}
        />
        <ChoiceGroup
          label="Products"
          options={[
            { value: 'none', label: 'None', spoken: 'Products: None' },
            { value: 'view', label: 'View', spoken: 'Products: View' },
            { value: 'edit', label: 'Edit', spoken: 'Products: Edit', disabled: true },
            { value: 'full', label: 'Full', spoken: 'Products: Full' },
          ]}
          value={level}
          onChange={setLevel}
        />
      </Exhibit>
      <Exhibit title="ChoiceGroup: chips">
        <ChoiceGroup
          look="chips"
          label="Payment terms"
          options={TERMS.map((term) => ({ value: term, label: term }))}
          value={terms}
          onChange={setTerms}
        />
      </Exhibit>
      <Exhibit title="ChoiceGroup: cards">
        <ChoiceGroup
          look="cards"
          label="Product type"
          options={[
            { value: 'physical', label: 'Physical', hint: 'Stocked & counted', icon: Package },
            { value: 'service', label: 'Service', hint: 'Labor, consults', tag: 'SOON', disabled: true },
            { value: 'bundle', label: 'Bundle', hint: 'Kit of items' },
          ]}
          value={type}
          onChange={setType}
        />
        <ChoiceGroup
          look="cards"
          perRow={3}
          label="Payment method"
          options={[
            { value: 'cash', label: 'Cash', hint: 'Opens drawer' },
            { value: 'ewallet', label: 'E-wallet', hint: 'E-wallet' },
            { value: 'card', label: 'Card', hint: 'Card terminal' },
            { value: 'check', label: 'Check', hint: 'Check details' },
          ]}
          value={payment}
          onChange={setPayment}
        />
      </Exhibit>
    </Shelf>
  );
}
