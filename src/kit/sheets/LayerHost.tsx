import { memo, useEffect, useState, type PropsWithChildren } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';

import { Reachable } from '@/kit/Reachable';
import { useNotices } from '@/platform/notices';

import { LayerOpenContext } from './Layer';
import { removeLayer, useLayers, type LayerEntry } from './layers';
import { ToastHost } from './ToastHost';
import { useBackAction } from './useBackAction';

/** How long after the first tap the second one may come of someone who taps everything twice. */
const SECOND_TAP_MS = 350;
const ENTER_MS = SECOND_TAP_MS;
const LEAVE_MS = 160;

const AWAY = {
  bottom: { transform: [{ translateY: '100%' }] },
  right: { transform: [{ translateX: '100%' }] },
  fade: { opacity: 0 },
} as const;
const HERE = {
  bottom: { transform: [{ translateY: 0 }] },
  right: { transform: [{ translateX: 0 }] },
  fade: { opacity: 1 },
} as const;

/**
 * Draws the app, over it the open sheets and dialogs, and over them the notices. There is one, inside all the
 * providers that sheets need.
 */
export function LayerHost({ children }: PropsWithChildren) {
  const layers = useLayers();
  const openLayers = layers.filter((layer) => layer.open);
  const top = openLayers[openLayers.length - 1];

  // Nothing of a locked or left app may show again.
  useEffect(
    () => () => {
      useLayers.setState([], true);
      useNotices.setState([], true);
    },
    [],
  );

  return (
    <View style={{ flex: 1 }}>
      <Reachable reachable={!top} style={{ flex: 1 }}>
        {children}
      </Reachable>
      {layers.map((layer) => (
        <Reachable key={layer.key} reachable={layer === top} style={StyleSheet.absoluteFill} pointerEvents="box-none">
          <LayerView layer={layer} />
        </Reachable>
      ))}
      {/* The second tap on what has just closed must not reach what lies below. */}
      {layers.length > openLayers.length && <View collapsable={false} style={StyleSheet.absoluteFill} />}
      <ToastHost />
    </View>
  );
}

const LayerView = memo(function LayerView({ layer }: { layer: LayerEntry }) {
  const { key, open, enter, giveFocusBack } = layer;
  const [arrived, setArrived] = useState(false);
  useBackAction(open, layer.onClose);

  useEffect(() => {
    const arrival = setTimeout(() => setArrived(true), ENTER_MS);
    return () => clearTimeout(arrival);
  }, []);

  useEffect(() => {
    if (open) return undefined;
    giveFocusBack();
    const gone = setTimeout(() => removeLayer(key), SECOND_TAP_MS);
    return () => clearTimeout(gone);
  }, [open, key, giveFocusBack]);

  return (
    <LayerOpenContext value={open}>
      {/* Android draws the first frame without the animation: until it has arrived, a layer is away by itself. */}
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          { backgroundColor: layer.backdrop },
          !arrived && AWAY.fade,
          motion('fade', open),
        ]}
      >
        <Pressable accessibilityLabel="Dismiss" onPress={layer.onClose} style={{ flex: 1 }} />
      </Animated.View>
      <Animated.View
        role="dialog"
        aria-modal
        pointerEvents="box-none"
        // On Android a second tap may already be on its way to a button when its sheet closes.
        onStartShouldSetResponderCapture={() => !open}
        style={[StyleSheet.absoluteFill, !arrived && AWAY[enter], motion(enter, open)]}
      >
        {layer.content}
      </Animated.View>
      {/* The second tap on what has opened it must neither answer what nobody has read nor dismiss it. */}
      {!arrived && <View collapsable={false} style={StyleSheet.absoluteFill} />}
    </LayerOpenContext>
  );
});

function motion(enter: LayerEntry['enter'], open: boolean) {
  return {
    animationName: open ? { from: AWAY[enter], to: HERE[enter] } : { from: HERE[enter], to: AWAY[enter] },
    animationDuration: open ? ENTER_MS : LEAVE_MS,
    animationTimingFunction: open ? 'ease' : 'ease-in',
    animationFillMode: 'forwards',
  } as const;
}
