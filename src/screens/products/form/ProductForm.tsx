/*
 * Runs the whole form for creating or editing a product, laying out the steps, preview and
 * checklist around one useForm object. The steps write to its draft, and each render derives the
 * checks and the preview from that draft. The name lookup closes a loop: it reads the draft's name
 * and reports into taken, which the errors and checks use on the render after. Once a save is
 * done, onSaved picks the way out of the page.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';

import type { ProductDraft } from '@/client/products/products';
import { setReceiptProduct } from '@/client/products/receiptProduct';
import { useCategories } from '@/client/products/useCategories';
import { usePriceLevels } from '@/client/products/usePriceLevels';
import { useSaveProduct } from '@/client/products/useProducts';
import { Card } from '@/kit/Card';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { SavedBanner } from '@/kit/form/SavedBanner';
import { useForm } from '@/kit/form/useForm';
import { useWideForm } from '@/kit/form/useWideForm';
import { RecordPage } from '@/kit/records/RecordPage';
import { Text } from '@/kit/Text';
import { receiptDocName } from '@/rules/activeMode';
import { useGoBack } from '@/shell/back/useGoBack';
import { useOwnPage } from '@/shell/back/useOwnPage';
import { useSees } from '@/shell/menu/useSees';

import { categoryOf } from './categoryOf';
import { Checklist, ChecklistHead } from './Checklist';
import { IdentityStep } from './IdentityStep';
import { nextProduct } from './pricing';
import { PricingStep } from './PricingStep';
import { formIssues, productChecks, productErrors } from './productChecks';
import { ProductPreview } from './ProductPreview';
import { TypeStep } from './TypeStep';
import { UnitsStep } from './UnitsStep';
import { useTakenName } from './useTakenName';

interface ProductFormProps {
  start: ProductDraft;
  /** Opened from a delivery, which is waiting for the new product. */
  forReceipt?: boolean;
}

export function ProductForm({ start, forReceipt = false }: ProductFormProps) {
  // A draft without an id is a creation; the button wording and the offer to add more follow from
  // it.
  const isNew = start.id === undefined;
  const router = useRouter();
  const goBack = useGoBack('/online/products');
  const leavePage = useOwnPage();
  const sees = useSees();
  const wide = useWideForm();
  const categories = useCategories().data;
  const { data: levels = [] } = usePriceLevels();
  const [taken, setTaken] = useState('');
  const form = useForm({
    start,
    errors: (draft: ProductDraft) => productErrors(draft, taken, levels),
    write: useSaveProduct(levels),
    // The id is handed over before going back, so it is already set when the delivery reappears. A
    // user who doesn't see products goes back as well, instead of landing on the product's page.
    onSaved: ({ id }) => {
      if (forReceipt) setReceiptProduct(id);
      if (forReceipt || !sees('products')) goBack();
      else leavePage(() => router.dismissTo({ pathname: '/online/products/[id]', params: { id } }));
    },
    next: nextProduct,
  });
  const { draft, tried, lastAdded } = form;
  // Has to come after useForm, whose draft it needs, although the form's errors use its result;
  // the taken state in between breaks the circle.
  useTakenName(draft.name, start.id, setTaken);

  const checks = productChecks(draft, taken, levels);
  // Built once and placed in the checklist, and also in a card of its own when the layout isn't
  // wide.
  const availability = (
    <SwitchRow
      label="Available for sale"
      hint={draft.isActive ? 'Shows in POS, orders and search' : 'Saved but hidden from sales'}
      value={draft.isActive}
      onChange={(isActive) => form.set({ isActive })}
    />
  );
  // Adding another is offered for new products unless a delivery is waiting, which takes back one
  // id. The saved banner gets the last product's name while the name field is empty and loses it
  // as soon as a name is typed.
  return (
    <RecordPage
      form={form}
      saveLabel={isNew ? 'Create Product' : 'Save Changes'}
      addsMore={isNew && !forReceipt}
      issues={formIssues(draft, checks, tried)}
      summary={
        wide && (
          <Text size={12} color="color-text-muted">
            {`Add opening stock after saving, from ${receiptDocName('Title')}.`}
          </Text>
        )
      }
      aside={
        <>
          <ProductPreview draft={draft} category={categoryOf(draft, categories)} />
          <Checklist checks={checks} tried={tried}>
            {availability}
          </Checklist>
        </>
      }
      onCancel={goBack}
    >
      {!wide && (
        <Card style={{ padding: 14 }}>
          <ChecklistHead checks={checks} />
        </Card>
      )}
      <SavedBanner name={draft.name === '' ? lastAdded?.name : undefined} />
      <TypeStep form={form} />
      <IdentityStep form={form} />
      <UnitsStep form={form} />
      <PricingStep form={form} levels={levels} />
      {!wide && <Card style={{ paddingHorizontal: 14 }}>{availability}</Card>}
    </RecordPage>
  );
}
