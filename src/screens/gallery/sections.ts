import type { ComponentType } from 'react';

import { ControlsGallery } from './ControlsGallery';
import { FieldsGallery } from './FieldsGallery';
import { PickListsGallery } from './PickListsGallery';
import { ScannerGallery } from './ScannerGallery';
import { SheetsGallery } from './SheetsGallery';

/** One section for each family of parts. "/?gallery=NAME" opens it. */
export const SECTIONS: Readonly<Record<string, ComponentType>> = {
  controls: ControlsGallery,
  sheets: SheetsGallery,
  fields: FieldsGallery,
  pickers: PickListsGallery,
  scanner: ScannerGallery,
};
