import type { ComponentType } from 'react';

import { ChartsGallery } from './ChartsGallery';
import { ControlsGallery } from './ControlsGallery';
import { DetailGallery } from './DetailGallery';
import { DisplayGallery } from './DisplayGallery';
import { FieldsGallery } from './FieldsGallery';
import { FormsGallery } from './FormsGallery';
import { ListsGallery } from './ListsGallery';
import { PickListsGallery } from './PickListsGallery';
import { RecordsGallery } from './RecordsGallery';
import { ScannerGallery } from './ScannerGallery';
import { SettingsGallery } from './SettingsGallery';
import { SheetsGallery } from './SheetsGallery';

/** One section for each family of parts. "/?gallery=NAME" opens it. */
export const SECTIONS: Readonly<Record<string, ComponentType>> = {
  controls: ControlsGallery,
  sheets: SheetsGallery,
  display: DisplayGallery,
  forms: FormsGallery,
  settings: SettingsGallery,
  fields: FieldsGallery,
  pickers: PickListsGallery,
  scanner: ScannerGallery,
  lists: ListsGallery,
  records: RecordsGallery,
  detail: DetailGallery,
  charts: ChartsGallery,
};
