import type { ComponentType } from 'react';

/** An icon is a component that takes a size and a colour, as those of `lucide-react-native/icons/…` do. */
export type IconType = ComponentType<{ size: number; color: string }>;
