import Layers from 'lucide-react-native/icons/layers';
import { useState } from 'react';

import {
  categoryDraft,
  categoryTree,
  NEW_CATEGORY,
  type CategoryDraft,
  type CategoryRow,
} from '@/client/products/categories';
import { useCategories } from '@/client/products/useCategories';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ListPage } from '@/kit/listing/ListPage';
import { onlyPage, shownAs } from '@/kit/listing/listView';
import { useListState } from '@/kit/listing/useListState';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { counted } from '@/rules/fmt';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { CategoryForm } from './CategoryForm';

export function OnlineCategoriesScreen() {
  const mayChange = useTerminalAuth(({ user }) => userHasPermission(user, 'categories.update'));
  const list = useListState();
  const categories = useCategories();
  const [opened, setOpened] = useState<CategoryDraft | null>(null);

  return (
    <OnlineScreen title="Categories">
      <ListPage
        desc="Group products for browsing and reports"
        add={{ label: 'Add', needs: 'categories.create', offline: true, onPress: () => setOpened(NEW_CATEGORY) }}
        list={list}
        query={shownAs(categories, (all) => onlyPage(categoryTree(all)))}
        row={categoryRow}
        cols={[1.6, 2, 0]}
        onOpen={mayChange ? (category) => setOpened(categoryDraft(category)) : undefined}
        count={({ total }) => counted(total, 'category', 'categories')}
        empty={{ title: 'No categories yet', subtitle: 'Group products so they are easy to browse and report on.' }}
      />
      <RecordSheet start={opened} onChange={setOpened}>
        {(start, close) => <CategoryForm start={start} categories={categories.data ?? []} onClose={close} />}
      </RecordSheet>
    </OnlineScreen>
  );
}

function categoryRow({ name, description, childCount, isActive, depth }: CategoryRow) {
  return {
    icon: Layers,
    tone: 'info',
    title: name,
    meta: childCount > 0 ? counted(childCount, 'sub-category', 'sub-categories') : (description ?? undefined),
    pill: isActive ? 'Active' : 'Inactive',
    pillTone: isActive ? 'success' : 'muted',
    indent: depth,
  } as const;
}
