import { useRouter } from 'expo-router';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import History from 'lucide-react-native/icons/history';
import Pencil from 'lucide-react-native/icons/pencil';
import Trash from 'lucide-react-native/icons/trash-2';
import { View } from 'react-native';

import { useOffline } from '@/client/http/useOffline';
import type { ProductModel } from '@/client/products/products';
import { stockTone } from '@/client/products/stockTone';
import { useDeleteProduct } from '@/client/products/useProducts';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Card } from '@/kit/Card';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Pill } from '@/kit/display/Pill';
import { STOCK_TONE } from '@/kit/drawer/toneTables';
import { Figure } from '@/kit/Figure';
import { areLettersHuge } from '@/kit/letters';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { peso } from '@/rules/fmt';
import { productCode } from '@/rules/productCode';
import { useGoBack } from '@/shell/back/useGoBack';
import { useOwnPage } from '@/shell/back/useOwnPage';

/** The product, and what can be done with it. */
export function ProductHeader({ product }: { product: ProductModel }) {
  const { id, name } = product;
  const router = useRouter();
  const goBack = useGoBack('/online/products');
  const leavePage = useOwnPage();
  const { tablet } = useShellLayout();
  const { user } = useTerminalAuth();
  const offline = useOffline();
  const remove = useDeleteProduct();
  const { confirm, confirmSheet } = useConfirm();
  const code = productCode(product);
  // Beside the buttons, large letters would break its name.
  const below = !tablet && areLettersHuge();

  const askToDelete = () =>
    confirm({
      title: 'Delete Product',
      subtitle: 'Inventory · Products',
      message: `Delete “${name}”? This cannot be undone and may affect existing orders.`,
      confirmLabel: 'Delete',
      onConfirm: () => remove.mutate(id, { onSuccess: () => leavePage(() => router.dismissTo('/online/products')) }),
    });

  return (
    <Card style={{ gap: 12, padding: 14 }}>
      <View style={{ flexDirection: 'row', flexWrap: below ? 'wrap' : 'nowrap', alignItems: 'flex-start', gap: 10 }}>
        {tablet && <ActionButton iconOnly icon={ChevronLeft} label="Back to Products" onPress={goBack} />}
        <View style={{ flex: 1, minWidth: below ? '100%' : 0, gap: 6 }}>
          <Text size={17} weight="bold" accessibilityRole={tablet ? 'header' : undefined}>
            {name}
          </Text>
          <ProductPills product={product} />
          {code !== null && (
            <Figure size={12} color="color-text-muted" style={{ flexShrink: 1 }}>
              {code}
            </Figure>
          )}
        </View>
        <View style={{ flexDirection: 'row', gap: 8 }}>
          {product.type === 'physical' && userHasPermission(user, 'inventory.read') && (
            <ActionButton
              iconOnly
              icon={History}
              label="Stock movements"
              onPress={() => router.push({ pathname: '/online/products/movements', params: { id } })}
            />
          )}
          {userHasPermission(user, 'products.update') && (
            <ActionButton
              icon={Pencil}
              label="Edit"
              onPress={() => router.push({ pathname: '/online/products/form', params: { id } })}
            />
          )}
          {userHasPermission(user, 'products.delete') && (
            <ActionButton
              iconOnly
              variant="danger"
              icon={Trash}
              label="Delete product"
              disabled={offline || remove.isPending}
              onPress={askToDelete}
            />
          )}
        </View>
      </View>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, rowGap: 4 }}>
        <Fact mono label="Base Price" value={peso(product.sellingPrice)} />
        {product.costPrice !== null && <Fact mono label="Cost" value={peso(product.costPrice)} />}
        {product.mrp !== null && <Fact mono label="MRP" value={peso(product.mrp)} />}
        <Fact label="Category" value={product.categoryName ?? '—'} />
      </View>
      {confirmSheet}
    </Card>
  );
}

function ProductPills({ product }: { product: ProductModel }) {
  const { type, drug, isActive, trackBatches } = product;
  const stock = stockTone(product);
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 6 }}>
      <Pill tone="info" label={type} />
      {drug && <Pill tone="info" label="Drug" />}
      <Pill tone={isActive ? 'success' : 'muted'} label={isActive ? 'Active' : 'Inactive'} />
      {trackBatches && <Pill tone="info" label="Batch Tracked" />}
      <Pill tone={STOCK_TONE[stock.tone] ?? 'muted'} label={stock.label} />
    </View>
  );
}

function Fact({ label, value, mono = false }: { label: string; value: string; mono?: boolean }) {
  const Value = mono ? Figure : Text;
  return (
    <Text size={12.5} color="color-text-muted">
      {`${label}: `}
      <Value size={12.5} weight="bold">
        {value}
      </Value>
    </Text>
  );
}
