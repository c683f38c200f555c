import Eraser from 'lucide-react-native/icons/eraser';
import { useRef, useState } from 'react';
import { View, type GestureResponderEvent } from 'react-native';

import { Button } from '@/kit/controls/Button';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { SIG_H, SIG_W } from '@/rules/signaturePath';

import { PAPER, SignatureInk } from './SignatureInk';

interface SignaturePadProps {
  value: string | null;
  onChange: (path: string | null) => void;
  /** The page must not scroll under the finger. */
  onDrawing?: (drawing: boolean) => void;
}

// A browser would scroll the page with a finger that moves here.
const DRAWN_ON = { touchAction: 'none', overflow: 'hidden' } as const;

/** Lets a customer sign on the screen. The signature looks the same on every screen size. */
export function SignaturePad({ value, onChange, onDrawing }: SignaturePadProps) {
  const colors = useThemeColors();
  const width = useRef(1);
  // Quick strokes arrive faster than the screen is drawn, so no stroke may build on what is currently drawn.
  const pen = useRef({ done: value ?? '', now: '', finger: '', left: 0, top: 0 });
  const [drawn, draw] = useState([value ?? '', '']);
  const isSigned = value !== null;
  const isEmpty = drawn.every((path) => path === '');

  const show = () => draw([pen.current.done, pen.current.now]);
  const touchDown = ({ nativeEvent }: GestureResponderEvent) => {
    const { identifier, pageX, pageY, locationX, locationY } = nativeEvent;
    // Beyond the edges, Android reports positions relative to whatever view is there.
    Object.assign(pen.current, { finger: identifier, left: pageX - locationX, top: pageY - locationY });
    pen.current.now = `M${pointAt(pageX, pageY)}`;
    onDrawing?.(true);
    show();
  };
  const move = ({ nativeEvent }: GestureResponderEvent) => {
    // A hand may rest on the screen while a finger signs.
    const finger = nativeEvent.touches.find(({ identifier }) => identifier === pen.current.finger);
    if (!finger) return;
    pen.current.now += `L${pointAt(finger.pageX, finger.pageY)}`;
    show();
  };
  const lift = () => {
    const { done, now } = pen.current;
    Object.assign(pen.current, { done: done === '' ? now : `${done} ${now}`, now: '' });
    onDrawing?.(false);
    onChange(pen.current.done);
    show();
  };
  const clear = () => {
    Object.assign(pen.current, { done: '', now: '' });
    onChange(null);
    show();
  };
  const pointAt = (pageX: number, pageY: number) => {
    const scale = SIG_W / Math.max(1, width.current);
    const x = Math.round(within((pageX - pen.current.left) * scale, SIG_W));
    return `${x} ${Math.round(within((pageY - pen.current.top) * scale, SIG_H))}`;
  };

  return (
    <View style={{ gap: 8 }}>
      <View
        accessible
        role="img"
        accessibilityLabel="Customer signature pad. Ask the customer to sign with a finger."
        onLayout={({ nativeEvent }) => {
          width.current = nativeEvent.layout.width;
        }}
        onStartShouldSetResponder={yes}
        onMoveShouldSetResponder={yes}
        onResponderTerminationRequest={no}
        onResponderGrant={touchDown}
        onResponderMove={move}
        onResponderRelease={lift}
        onResponderTerminate={lift}
        style={[
          DRAWN_ON,
          {
            aspectRatio: SIG_W / SIG_H,
            borderRadius: 12,
            borderWidth: 1.5,
            borderStyle: isSigned ? 'solid' : 'dashed',
            borderColor: colors[isSigned ? 'color-brand' : 'color-border-strong'],
            backgroundColor: PAPER,
          },
        ]}
      >
        <SignatureInk paths={drawn} />
        {isEmpty && (
          <Text
            size={12}
            style={{
              position: 'absolute',
              // Above the line.
              bottom: '22%',
              alignSelf: 'center',
              color: '#71717a',
              pointerEvents: 'none',
            }}
          >
            Customer signs here
          </Text>
        )}
      </View>
      {isSigned && (
        <Button
          size="sm"
          variant="ghost"
          icon={Eraser}
          label="Clear"
          accessibilityLabel="Clear signature"
          onPress={clear}
          style={{ alignSelf: 'flex-end' }}
        />
      )}
    </View>
  );
}

const yes = () => true;
const no = () => false;

function within(value: number, most: number): number {
  return Math.min(most, Math.max(0, value));
}
