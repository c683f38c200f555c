import type { PickedFile } from './documentFiles';

export interface NamedFile extends PickedFile {
  name: string;
  /** Its MIME type, where the device knows it. */
  type: string | null;
  /** In bytes, where the device says so before it is read. */
  size?: number;
}

/** A form that uploads one file. */
export function fileForm(field: string, file: NamedFile): FormData {
  const form = new FormData();
  addFile(form, field, file);
  return form;
}

export function addFile(form: FormData, field: string, { name, type, uri, blob }: NamedFile): void {
  // Android's forms take the place of a file where a browser's take its data.
  const place: unknown = { uri, name, type: type ?? 'application/octet-stream' };
  if (blob) form.append(field, blob, name);
  else form.append(field, place as Blob);
}

/** What an image element takes as its source to show a picked picture. */
export function pickedSource({ uri, blob }: PickedFile): string {
  return blob ? URL.createObjectURL(blob) : (uri ?? '');
}
