export function useInputName(name: string) {
  return { props: name === '' ? {} : { accessibilityLabel: name }, element: null };
}
