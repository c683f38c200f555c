import { useContext, type ComponentProps } from 'react';

import { Text } from '@/kit/Text';

import { LayerNameContext } from './Layer';

/** The title of a sheet, drawer or dialog. A screen reader calls the whole by it. */
export function LayerTitle(props: ComponentProps<typeof Text>) {
  return <Text weight="bold" accessibilityRole="header" {...props} id={useContext(LayerNameContext)} />;
}
