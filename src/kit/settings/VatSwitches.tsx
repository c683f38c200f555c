import type { ComponentType } from 'react';

import { SwitchRow } from '@/kit/display/SwitchRow';

interface VatChoice {
  vatEnabled: boolean;
  vatRegistered: boolean;
}

interface VatSwitchesProps extends VatChoice {
  onChange: (change: Partial<VatChoice>) => void;
  /** For a page that draws its own frame around the switches. */
  Row?: ComponentType<Parameters<typeof SwitchRow>[0]>;
}

/** Whether a shop charges VAT, and whether it is registered for it. */
export function VatSwitches({ vatEnabled, vatRegistered, onChange, Row = SwitchRow }: VatSwitchesProps) {
  return (
    <>
      <Row
        label="Charge VAT"
        hint={
          vatEnabled
            ? 'VAT is shown on the cart and receipts.'
            : 'No VAT — hidden from the cart and receipts (for non-VAT stores).'
        }
        value={vatEnabled}
        onChange={(on) => onChange({ vatEnabled: on })}
      />
      {vatEnabled && (
        <Row
          label="VAT-registered"
          hint={`Receipts show ${vatRegistered ? 'VAT REG TIN' : 'NON-VAT'} accordingly.`}
          value={vatRegistered}
          onChange={(on) => onChange({ vatRegistered: on })}
        />
      )}
    </>
  );
}
