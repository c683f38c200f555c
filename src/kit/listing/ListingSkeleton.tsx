import { View } from 'react-native';

import { Bone } from '@/kit/display/Bone';

import { ListingCard } from './ListingCard';
import { ListingHead } from './ListingHead';
import { ListingRowsSkeleton } from './ListingRowsSkeleton';

/** A placeholder for a list page. */
export function ListingSkeleton() {
  return (
    <View style={{ flex: 1 }}>
      <View style={{ paddingHorizontal: 14, paddingTop: 12 }}>
        <Bone width="60%" height={14} />
      </View>
      <ListingCard>
        <ListingHead>
          <Bone height={44} radius={8} />
        </ListingHead>
        <ListingRowsSkeleton />
      </ListingCard>
    </View>
  );
}
