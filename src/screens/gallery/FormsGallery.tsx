import { useWrite } from '@/client/cache/useWrite';
import { Card } from '@/kit/Card';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { Pill } from '@/kit/display/Pill';
import { Pair } from '@/kit/fields/Pair';
import { StepCard } from '@/kit/fields/StepCard';
import { FormText } from '@/kit/form/FormText';
import { SavedBanner } from '@/kit/form/SavedBanner';
import { useForm } from '@/kit/form/useForm';
import { RecordPage } from '@/kit/records/RecordPage';
import { Text } from '@/kit/Text';
import { notify } from '@/platform/notices';

const NEW = { name: '', phone: '', tin: '', contact: '', address: '', terms: '', notes: '' };
const MORE = [
  ['contact', 'Contact'],
  ['address', 'Address'],
  ['terms', 'Terms'],
  ['notes', 'Notes'],
] as const;

/** A form page as the screens build it. In a wide window its preview stands beside it. */
export function FormsGallery() {
  const form = useForm({
    start: NEW,
    errors: ({ name }) => ({ name: name.trim() === '' ? 'Enter the supplier name' : undefined }),
    write: useWrite(async (_supplier: typeof NEW) => {}, [], 'Supplier saved'),
    next: () => NEW,
  });
  const { name, phone } = form.draft;
  return (
    <RecordPage
      addsMore
      form={form}
      saveLabel="Create Supplier"
      issues={[
        ...form.issues,
        ...(phone === '' ? [{ text: 'Without a phone number nobody can call about a late delivery' }] : []),
      ]}
      summary={
        <Text size={12.5} color="color-text-muted">
          Suppliers can be picked right after saving.
        </Text>
      }
      aside={
        <Card style={{ alignItems: 'flex-start', gap: 8, padding: 14 }}>
          <InitialsBadge name={name} size={44} radius={12} />
          <Text weight="bold">{name.trim() || 'Supplier name'}</Text>
          <Pill tone="success" label="Active" />
        </Card>
      }
      onCancel={() => notify('info', 'Back to the list')}
    >
      <SavedBanner name={form.lastAdded?.name} />
      <StepCard n={1} title="Business details" sub="Shown on purchase orders and purchase reports">
        <FormText req form={form} name="name" label="Supplier name" />
        <Pair>
          <FormText opt form={form} name="phone" label="Phone" keyboardType="phone-pad" />
          <FormText opt mono form={form} name="tin" label="TIN" />
        </Pair>
      </StepCard>
      {MORE.map(([field, title], index) => (
        <StepCard key={field} n={index + 2} title={title}>
          <FormText opt form={form} name={field} label={title} />
        </StepCard>
      ))}
    </RecordPage>
  );
}
