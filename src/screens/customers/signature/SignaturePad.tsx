import Eraser from 'lucide-react-native/icons/eraser';
import { useRef, useState } from 'react';
import { View, type GestureResponderEvent } from 'react-native';

import { Button } from '@/kit/controls/Button';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { SIG_H, SIG_W } from '@/rules/signaturePath';

import { PAPER, SignatureInk } from './SignatureInk';

export interface SignaturePadProps {
  value: string | null;
  onChange: (path: string | null) => void;
  /** It fills a sheet, and a hand may rest beside the paper. */
  onDesk?: boolean;
}

/** Android takes a stroke that begins nearer to the screen's edge for its gesture to go back. */
const EDGE = 26;
/** All fingers belong to what the first one touched, so the paper doesn't take them itself. */
const DESK = { flex: 1, alignItems: 'center', paddingHorizontal: EDGE, pointerEvents: 'box-only' } as const;
/** A browser would scroll the page with a finger that moves here. */
const DRAWN_ON = { touchAction: 'none' } as const;

const BY_SCREEN_READER = [{ name: 'activate', label: 'Sign with a dot' }];

/** Lets a customer sign on the screen. The signature looks the same on every screen size. */
export function SignaturePad({ value, onChange, onDesk = false }: SignaturePadProps) {
  const colors = useThemeColors();
  const paper = useRef({ x: 0, y: 0, width: 1 });
  // Quick strokes arrive faster than the screen is drawn, so no stroke may build on what is currently drawn.
  const pen = useRef({ done: value ?? '', now: '', finger: '', left: 0, top: 0 });
  const [drawn, draw] = useState([value ?? '', '']);
  const isSigned = value !== null;
  const isEmpty = drawn.every((path) => path === '');

  const show = () => draw([pen.current.done, pen.current.now]);
  const touchDown = ({ nativeEvent }: GestureResponderEvent) => {
    const { identifier, pageX, pageY, locationX, locationY, touches } = nativeEvent;
    if (touches.some((touch) => touch.identifier === pen.current.finger)) return;
    const { x, y, width } = paper.current;
    const [left, top] = [locationX - x, locationY - y];
    if (onDesk && (left !== within(left, width) || top !== within(top, (width * SIG_H) / SIG_W))) return;
    // Beyond the edges, Android reports positions relative to whatever view is there.
    Object.assign(pen.current, { finger: identifier, left: pageX - left, top: pageY - top });
    pen.current.now = `M${pointAt(pageX, pageY)}`;
    show();
  };
  const move = ({ nativeEvent }: GestureResponderEvent) => {
    const finger = nativeEvent.touches.find(({ identifier }) => identifier === pen.current.finger);
    if (!finger) return;
    pen.current.now += `L${pointAt(finger.pageX, finger.pageY)}`;
    show();
  };
  const lift = () => {
    const { done, now } = pen.current;
    if (now === '') return;
    Object.assign(pen.current, { done: done === '' ? now : `${done} ${now}`, now: '', finger: '' });
    onChange(pen.current.done);
    show();
  };
  const dot = () => {
    pen.current.now = `M${SIG_W / 2} ${SIG_H / 2}`;
    lift();
  };
  const clear = () => {
    Object.assign(pen.current, { done: '', now: '' });
    onChange(null);
    show();
  };
  const pointAt = (pageX: number, pageY: number) => {
    const scale = SIG_W / Math.max(1, paper.current.width);
    const x = Math.round(within((pageX - pen.current.left) * scale, SIG_W));
    return `${x} ${Math.round(within((pageY - pen.current.top) * scale, SIG_H))}`;
  };

  return (
    // On a desk, the button must not lie under the hand.
    <View style={onDesk ? { flex: 1, flexDirection: 'column-reverse' } : { gap: 8 }}>
      <View
        onStartShouldSetResponder={yes}
        onMoveShouldSetResponder={yes}
        onResponderTerminationRequest={no}
        onResponderGrant={touchDown}
        onResponderStart={touchDown}
        onResponderMove={move}
        onResponderEnd={({ nativeEvent }) => nativeEvent.identifier === pen.current.finger && lift()}
        onResponderTerminate={lift}
        style={[DRAWN_ON, onDesk && DESK]}
      >
        <View
          onLayout={({ nativeEvent }) => {
            paper.current = nativeEvent.layout;
          }}
          style={{ width: '100%', maxWidth: SIG_W }}
        >
          <View
            accessible
            role="img"
            accessibilityLabel="Customer signature pad. Ask the customer to sign with a finger."
            accessibilityActions={BY_SCREEN_READER}
            onAccessibilityAction={dot}
            style={{
              overflow: 'hidden',
              aspectRatio: SIG_W / SIG_H,
              borderRadius: 12,
              borderWidth: 1.5,
              borderStyle: isSigned ? 'solid' : 'dashed',
              borderColor: colors[isSigned ? 'color-brand' : 'color-border-strong'],
              backgroundColor: PAPER,
            }}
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
        </View>
      </View>
      {(isSigned || onDesk) && (
        <Button
          size="sm"
          variant="ghost"
          icon={Eraser}
          label="Clear"
          accessibilityLabel="Clear signature"
          disabled={!isSigned}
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
