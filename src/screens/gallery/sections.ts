import type { ComponentType } from 'react';

import { ControlsGallery } from './ControlsGallery';
import { DisplayGallery } from './DisplayGallery';
import { FieldsGallery } from './FieldsGallery';
import { PickListsGallery } from './PickListsGallery';
import { ScannerGallery } from './ScannerGallery';
import { SettingsGallery } from './SettingsGallery';
import { SheetsGallery } from './SheetsGallery';

/** One section for each family of parts. "/?gallery=NAME" opens it. */
export const SECTIONS: Readonly<Record<string, ComponentType>> = {
  controls: ControlsGallery,
  sheets: SheetsGallery,
  display: DisplayGallery,
  settings: SettingsGallery,
  fields: FieldsGallery,
  pickers: PickListsGallery,
  scanner: ScannerGallery,
};
