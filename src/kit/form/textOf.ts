/** A form that has a text field of this name. */
export interface TextForm<Name extends string> {
  draft: Readonly<Record<NoInfer<Name>, string>>;
  set: (change: Partial<Record<NoInfer<Name>, string>>) => void;
  refused: { field: string } | undefined;
  errorOf: (field: NoInfer<Name>, atOnce?: boolean) => string | undefined;
}

/** What the input of a form's text needs, and what is wrong with it. */
export function textOf<Name extends string>(form: TextForm<Name>, name: Name, atOnce?: boolean) {
  const error = form.errorOf(name, atOnce);
  const onChangeText = (text: string) => {
    const change: Partial<Record<Name, string>> = {};
    change[name] = text;
    form.set(change);
  };
  return { error, input: { bad: error !== undefined, value: form.draft[name], onChangeText } };
}
