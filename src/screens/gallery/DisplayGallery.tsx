import { useState } from 'react';

import { Bone } from '@/kit/display/Bone';
import { FieldGrid } from '@/kit/display/FieldGrid';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { Pill } from '@/kit/display/Pill';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { EmptyState } from '@/kit/EmptyState';
import { ErrorState } from '@/kit/ErrorState';
import { LoadingState } from '@/kit/LoadingState';
import { TONE_TOKENS, type Tone } from '@/kit/theme/tones';

import { Exhibit, Shelf } from './Shelf';

const TONES = Object.keys(TONE_TOKENS) as Tone[];

export function DisplayGallery() {
  const [alerts, setAlerts] = useState(true);
  const [retries, setRetries] = useState(0);
  return (
    <Shelf>
      <Exhibit row title="Pill">
        {TONES.map((tone) => (
          <Pill key={tone} tone={tone} label={tone} />
        ))}
      </Exhibit>
      <Exhibit row title="InitialsBadge">
        <InitialsBadge name="Main Branch Store" />
        <InitialsBadge solid name="Aling Nena" size={32} />
        <InitialsBadge name="Botica" size={56} />
        <InitialsBadge solid name="24/7 Mart" size={44} radius={12} />
        <InitialsBadge name="" />
      </Exhibit>
      <Exhibit title="SwitchRow">
        <SwitchRow label="Low stock alerts" value={alerts} onChange={setAlerts} />
        <SwitchRow
          label="Sell below zero"
          hint="Stock may go negative while a delivery is not yet recorded. The next count puts it right again."
          value={!alerts}
          onChange={(on) => setAlerts(!on)}
        />
      </Exhibit>
      <Exhibit title="FieldGrid">
        <FieldGrid
          fields={[
            { l: 'Supplier', v: 'Luzon Trading' },
            { l: 'Terms', v: '30 days' },
            { l: 'Address', v: '14 Mabini Street, Barangay San Roque, Quezon City' },
            { l: 'Phone', v: '' },
          ]}
        />
      </Exhibit>
      <Exhibit title="LoadingState, EmptyState, ErrorState">
        <LoadingState />
        <EmptyState title="No suppliers yet" subtitle="Suppliers you add appear here." />
        <ErrorState
          message={retries > 0 ? `Tried again ${retries} times.` : null}
          onRetry={() => setRetries(retries + 1)}
        />
      </Exhibit>
      <Exhibit title="Bone, PageSkeleton">
        <Bone width="40%" height={14} />
        <PageSkeleton />
      </Exhibit>
    </Shelf>
  );
}
