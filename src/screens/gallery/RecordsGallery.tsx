import Ruler from 'lucide-react-native/icons/ruler';
import { useState } from 'react';

import { useWrite } from '@/client/cache/useWrite';
import { Input } from '@/kit/fields/Input';
import { RecordForm } from '@/kit/records/RecordForm';
import { RecordList } from '@/kit/records/RecordList';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { Field } from '@/kit/fields/Field';

interface Unit {
  id: string;
  name: string;
  content: string;
}

const UNITS: readonly Unit[] = [
  { id: 'box', name: 'Box', content: 'pc' },
  { id: 'bottle', name: 'Bottle', content: 'ml' },
  { id: 'sack', name: 'Sack', content: '' },
];
const PLACE = 'Administration · Units';

/** The few records of one kind as their screen keeps them. "Taken" is a name that the server refuses. */
export function RecordsGallery() {
  const [units, setUnits] = useState(UNITS);
  const [draft, setDraft] = useState<Unit | null>(null);
  const close = () => setDraft(null);
  const save = (unit: Unit) => setUnits([...units.filter(({ id }) => id !== unit.id), unit]);
  return (
    <>
      <RecordList
        desc="Base and pack units for selling"
        place={PLACE}
        add={{ label: 'Add unit', onPress: () => setDraft({ id: String(units.length), name: '', content: '' }) }}
        query={{ data: units, error: null, isRefetching: false, refetch: () => setUnits(UNITS) }}
        search={{ placeholder: 'Search units', textOf: ({ name, content }) => `${name} ${content}` }}
        empty={{ title: 'No units yet', subtitle: 'Add units like box or bottle.' }}
        row={({ name, content }) => ({
          icon: Ruler,
          tone: 'info',
          title: name,
          meta: content && `Default content: ${content}`,
          pill: 'Active',
        })}
        cols={[1.4, 1.6, 0]}
        detail={(unit) => ({
          title: unit.name,
          badges: [{ label: 'Active', tone: 'green' }],
          rows: [{ k: 'Default content unit', v: unit.content }],
          actions: [
            {
              key: 'delete',
              label: 'Delete',
              variant: 'danger',
              question: { title: 'Delete Unit', message: `Delete “${unit.name}”?` },
              onPress: () => setUnits(units.filter(({ id }) => id !== unit.id)),
            },
            { key: 'edit', label: 'Edit', variant: 'primary', onPress: () => setDraft(unit) },
          ],
        })}
      />
      <RecordSheet draft={draft} onClose={close}>
        {(initial) => <UnitForm initial={initial} onSave={save} onClose={close} />}
      </RecordSheet>
    </>
  );
}

interface UnitFormProps {
  initial: Unit;
  onSave: (unit: Unit) => void;
  onClose: () => void;
}

function UnitForm({ initial, onSave, onClose }: UnitFormProps) {
  const [unit, setUnit] = useState(initial);
  const write = useWrite(
    async () => {
      await new Promise((done) => setTimeout(done, 300));
      if (unit.name === 'Taken') throw new Error('Another unit has this name.');
      onSave(unit);
    },
    [],
    'Unit saved',
  );
  return (
    <RecordForm
      title={initial.name === '' ? 'New unit' : 'Edit unit'}
      place={PLACE}
      blocked={unit.name.trim() === ''}
      saving={write.isPending}
      onSave={() => write.mutate(undefined, { onSuccess: onClose })}
      onClose={onClose}
    >
      <Field req label="Name">
        <Input value={unit.name} onChangeText={(name) => setUnit({ ...unit, name })} />
      </Field>
      <Field opt label="Default content unit">
        <Input value={unit.content} onChangeText={(content) => setUnit({ ...unit, content })} />
      </Field>
    </RecordForm>
  );
}
