import { useLayoutEffect, useRef, type ReactNode } from 'react';
import { PixelRatio, StyleSheet, Text, TextInput, type TextProps } from 'react-native';

declare global {
  /** Only in builds made with EXPO_PUBLIC_GALLERY=1: a journey that sets it before the page sees larger letters. */
  var letterScale: number | undefined;
}

interface Part {
  render: (props: TextProps, ref: unknown) => ReactNode;
}

const { letterScale = 1 } = globalThis;
if (letterScale !== 1) enlargeLetters(letterScale);

/** Browsers know no letters that are set larger for apps: this draws them as Android does. */
function enlargeLetters(scale: number): void {
  PixelRatio.getFontScale = () => scale;
  for (const part of [Text, TextInput] as unknown as Part[]) {
    const plain = part.render;
    part.render = function Enlarged(props, ref) {
      const fits = props.adjustsFontSizeToFit === true;
      const element = useRef<HTMLElement>(null);
      useLayoutEffect(() => {
        if (fits && element.current) shrink(element.current);
      });
      return plain({ ...props, style: enlarged(props, scale) }, fits ? element : ref);
    };
  }
}

function enlarged({ style, allowFontScaling = true, maxFontSizeMultiplier }: TextProps, scale: number) {
  const own = StyleSheet.flatten(style) ?? {};
  const by = allowFontScaling ? Math.min(scale, maxFontSizeMultiplier || scale) : 1;
  const sizes = (['fontSize', 'lineHeight', 'letterSpacing'] as const).flatMap((name) => {
    const size = own[name];
    return size === undefined ? [] : [[name, size * by]];
  });
  return { ...own, ...Object.fromEntries(sizes) };
}

function shrink(element: HTMLElement): void {
  const { clientWidth, scrollWidth } = element;
  if (scrollWidth <= clientWidth) return;
  const size = Number.parseFloat(getComputedStyle(element).fontSize);
  element.style.fontSize = `${(size * clientWidth) / (scrollWidth + 1)}px`;
}
