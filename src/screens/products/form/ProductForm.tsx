import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';

import { fieldErrors } from '@/client/http/errors';
import { setReceiptProduct } from '@/client/products/receiptProduct';
import { useCategories } from '@/client/products/useCategories';
import { usePriceLevels } from '@/client/products/usePriceLevels';
import { useSaveProduct } from '@/client/products/useProducts';
import { Card } from '@/kit/Card';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { FormBar } from '@/kit/form/FormBar';
import { FormPage } from '@/kit/form/FormPage';
import { SavedBanner } from '@/kit/form/SavedBanner';
import { useWideForm } from '@/kit/form/useWideForm';
import { Text } from '@/kit/Text';
import { receiptDocName } from '@/rules/activeMode';
import { buildProductPayload, type ProductDraft } from '@/rules/productDraft';
import { useGoBack } from '@/shell/useGoBack';

import { Checklist, ChecklistHead } from './Checklist';
import { IdentityStep } from './IdentityStep';
import { nextProduct, withLevelPrices, type ProductForm as Form } from './pricing';
import { PricingStep } from './PricingStep';
import { formIssues, productChecks } from './productChecks';
import { ProductPreview } from './ProductPreview';
import { TypeStep } from './TypeStep';
import { UnitsStep } from './UnitsStep';
import { useNameTaken } from './useNameTaken';

interface ProductFormProps {
  /** Of the product that is edited. */
  id?: string;
  initial: Form;
  /** Opened from a delivery, which waits for the new product. */
  forReceipt?: boolean;
}

export function ProductForm({ id, initial, forReceipt = false }: ProductFormProps) {
  const router = useRouter();
  const goBack = useGoBack('/online/products');
  const wide = useWideForm();
  const categories = useCategories().data;
  const levels = usePriceLevels().data;
  const write = useSaveProduct();
  const nameField = useRef<TextInput>(null);
  const [form, setForm] = useState(initial);
  const [tried, setTried] = useState(false);
  const [savedName, setSavedName] = useState('');
  const [leaving, setLeaving] = useState(false);

  const { draft } = form;
  const nameTaken = useNameTaken(draft.name, id);
  const checks = productChecks(draft, nameTaken, levels);
  const refused = write.error ? fieldErrors(write.error) : {};
  const change = (fields: Partial<ProductDraft>) => {
    if (fields.name !== undefined) setSavedName('');
    setForm((before) => ({ ...before, draft: { ...before.draft, ...fields } }));
  };

  const leave = (savedId: string) => {
    setLeaving(true);
    if (forReceipt) {
      setReceiptProduct(savedId);
      goBack();
    } else {
      router.dismissTo({ pathname: '/online/products/[id]', params: { id: savedId } });
    }
  };
  const goOn = () => {
    setSavedName(draft.name.trim());
    setForm(nextProduct);
    nameField.current?.focus();
  };
  const save = (another: boolean) => {
    const ready = checks.every(({ done }) => done);
    setTried(!ready);
    // Levels that are still unknown would go without their prices.
    if (!ready || !levels) return;
    const defaultLevel = levels.find(({ isDefault }) => isDefault);
    const payload = buildProductPayload(withLevelPrices(draft, levels), defaultLevel?.id);
    write.mutate({ payload, id }, { onSuccess: (saved) => (another ? goOn() : leave(saved.id)) });
  };

  const blocked = !levels;
  const busy = write.isPending || leaving;
  const bar = (
    <FormBar
      issues={formIssues(draft, checks, tried)}
      summary={
        wide && (
          <Text size={12} color="color-text-muted">
            {`Add opening stock after saving, from ${receiptDocName('Title')}.`}
          </Text>
        )
      }
      onCancel={goBack}
      actions={[
        ...(id === undefined && !forReceipt
          ? [{ label: 'Save & add another', secondary: true, disabled: blocked || busy, onPress: () => save(true) }]
          : []),
        {
          label: id === undefined ? 'Create Product' : 'Save Changes',
          busy,
          disabled: blocked,
          onPress: () => save(false),
        },
      ]}
    />
  );
  const availability = (
    <SwitchRow
      label="Available for sale"
      hint={draft.isActive ? 'Shows in POS, orders and search' : 'Saved but hidden from sales'}
      value={draft.isActive}
      onChange={(isActive) => change({ isActive })}
    />
  );
  const aside = (
    <>
      <ProductPreview draft={draft} category={categories?.find((category) => category.id === draft.categoryId)?.name} />
      <Checklist checks={checks} tried={tried}>
        {availability}
      </Checklist>
    </>
  );

  const step = { draft, change, tried };
  return (
    <FormPage bar={bar} aside={aside}>
      {!wide && (
        <Card style={{ padding: 14 }}>
          <ChecklistHead checks={checks} />
        </Card>
      )}
      <SavedBanner name={savedName} />
      <TypeStep {...step} />
      <IdentityStep {...step} nameField={nameField} nameTaken={nameTaken} refused={refused} />
      <UnitsStep {...step} />
      <PricingStep {...step} form={form} setForm={setForm} levels={levels ?? []} refusedPrice={refused.selling_price} />
      {!wide && <Card style={{ paddingHorizontal: 14 }}>{availability}</Card>}
    </FormPage>
  );
}
