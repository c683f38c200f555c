import Ruler from 'lucide-react-native/icons/ruler';
import { useState } from 'react';

import { useWrite } from '@/client/cache/useWrite';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { RecordList } from '@/kit/records/RecordList';
import { RecordSheet } from '@/kit/records/RecordSheet';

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
  const [opened, setOpened] = useState<Unit | null>(null);
  const save = (unit: Unit) => setUnits([...units.filter(({ id }) => id !== unit.id), unit]);
  return (
    <>
      <RecordList
        desc="Base and pack units for selling"
        place={PLACE}
        add={{ label: 'Add unit', onPress: () => setOpened({ id: String(units.length), name: '', content: '' }) }}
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
            { key: 'edit', label: 'Edit', variant: 'primary', onPress: () => setOpened(unit) },
          ],
        })}
      />
      <RecordSheet start={opened} onChange={setOpened}>
        {(start, close) => <UnitForm start={start} onSave={save} onClose={close} />}
      </RecordSheet>
    </>
  );
}

interface UnitFormProps {
  start: Unit;
  onSave: (unit: Unit) => void;
  onClose: () => void;
}

function UnitForm({ start, onSave, onClose }: UnitFormProps) {
  const write = useWrite(
    async (unit: Unit) => {
      await new Promise((done) => setTimeout(done, 300));
      if (unit.name === 'Taken') throw new Error('Another unit has this name.');
      onSave(unit);
    },
    [],
    'Unit saved',
  );
  const form = useForm({
    start,
    errors: ({ name }) => ({ name: name.trim() === '' ? '' : undefined }),
    write,
    onSaved: onClose,
  });
  return (
    <RecordForm form={form} title={start.name === '' ? 'New unit' : 'Edit unit'} place={PLACE} onClose={onClose}>
      <FormText req form={form} name="name" label="Name" />
      <FormText opt form={form} name="content" label="Default content unit" />
    </RecordForm>
  );
}
