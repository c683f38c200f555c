import Layers from 'lucide-react-native/icons/layers';
import Plus from 'lucide-react-native/icons/plus';
import { useState } from 'react';
import { View } from 'react-native';

import { categoryTree } from '@/client/products/categories';
import { useCategories } from '@/client/products/useCategories';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Listing } from '@/kit/listing/Listing';
import { ListingIntro } from '@/kit/listing/ListingIntro';
import { listingOf } from '@/kit/listing/listingOf';
import { ListingRow } from '@/kit/listing/ListingRow';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { counted } from '@/rules/fmt';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { categoryDraft, NEW_CATEGORY, type CategoryDraft } from './categoryDraft';
import { CategoryForm } from './CategoryForm';

const COLUMNS = [1.6, 2, 0] as const;

export function OnlineCategoriesScreen() {
  const { user } = useTerminalAuth();
  const categories = useCategories();
  const tree = categoryTree(categories.data ?? []);
  const [draft, setDraft] = useState<CategoryDraft | null>(null);
  const close = () => setDraft(null);
  const open = (id: string) => {
    const category = tree.find((row) => row.id === id);
    if (category) setDraft(categoryDraft(category));
  };
  const mayChange = userHasPermission(user, 'categories.update');

  return (
    <OnlineScreen title="Categories">
      <View style={{ flex: 1 }}>
        <ListingIntro desc="Group products for browsing and reports">
          {userHasPermission(user, 'categories.create') && (
            <ActionButton variant="primary" icon={Plus} label="Add" onPress={() => setDraft(NEW_CATEGORY)} />
          )}
        </ListingIntro>
        <Listing
          {...listingOf(categories)}
          empty={{
            title: 'No categories yet',
            subtitle: 'Group products so they are easy to browse and report on.',
          }}
          data={tree}
          keyExtractor={({ id }) => id}
          renderItem={({ item: { id, name, description, childCount, isActive, depth } }) => (
            <ListingRow
              id={id}
              icon={Layers}
              tone="info"
              title={name}
              meta={childCount > 0 ? counted(childCount, 'sub-category', 'sub-categories') : (description ?? undefined)}
              pill={isActive ? 'Active' : 'Inactive'}
              pillTone={isActive ? 'success' : 'muted'}
              indent={depth}
              onPress={mayChange ? open : undefined}
            />
          )}
          count={categories.data && counted(tree.length, 'category', 'categories')}
          cols={COLUMNS}
        />
      </View>
      <RecordSheet draft={draft} onClose={close}>
        {(initial) => <CategoryForm initial={initial} categories={categories.data ?? []} onClose={close} />}
      </RecordSheet>
    </OnlineScreen>
  );
}
