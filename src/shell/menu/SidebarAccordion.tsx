import { useRef, type RefObject } from 'react';
import { View } from 'react-native';

import { useThemeColors } from '@/kit/theme/tokens';

import { MenuItem } from './MenuItem';
import { isModuleActive, type VisibleAccordion } from './navigation';
import { useShellUi } from './shellUi';
import { SidebarRow } from './SidebarRow';

interface SidebarAccordionProps {
  accordion: VisibleAccordion;
  path: string;
  rail: RefObject<View | null>;
}

export function SidebarAccordion(props: SidebarAccordionProps) {
  const collapsed = useShellUi((ui) => ui.collapsed);
  return collapsed ? <MenuIcon {...props} /> : <Fold {...props} />;
}

/** Opening one section closes the others. */
function Fold({ accordion: { key, label, icon, modules }, path }: SidebarAccordionProps) {
  const open = useShellUi(({ opened }) => opened[key] === true);
  const openOnly = useShellUi((ui) => ui.openOnly);
  const active = modules.some((module) => isModuleActive(module, path));
  const around = open ? 'around' : 'current';
  return (
    <View>
      <SidebarRow
        icon={icon}
        label={label}
        look={active ? around : 'idle'}
        expanded={open}
        onPress={() => openOnly(open ? undefined : key)}
      />
      {open && (
        <View style={{ paddingLeft: 32, paddingBottom: 4 }}>
          <GuideLine />
          {modules.map((module) => (
            <View key={module.key}>
              {isModuleActive(module, path) && <Marker />}
              <MenuItem module={module} path={path} />
            </View>
          ))}
        </View>
      )}
    </View>
  );
}

function GuideLine() {
  const colors = useThemeColors();
  return (
    <View
      style={{
        position: 'absolute',
        left: 19,
        top: 2,
        bottom: 8,
        width: 1,
        backgroundColor: colors['color-border-strong'],
      }}
    />
  );
}

function Marker() {
  const colors = useThemeColors();
  return (
    <View
      style={{
        position: 'absolute',
        left: -14,
        top: 12.5,
        width: 2,
        height: 15,
        borderRadius: 1,
        backgroundColor: colors['color-brand-strong'],
      }}
    />
  );
}

/** In the narrow sidebar, the modules of a section show in a menu beside it. */
function MenuIcon({ accordion: { key, label, icon, modules }, path, rail }: SidebarAccordionProps) {
  const row = useRef<View>(null);
  const open = useShellUi(({ flyout }) => flyout?.key === key);
  const setFlyout = useShellUi((ui) => ui.setFlyout);
  const active = modules.some((module) => isModuleActive(module, path));
  const toggle = () => {
    if (open) setFlyout(null);
    // In the window, as `measureLayout` leaves out on Android how far the menu was scrolled.
    else
      row.current?.measureInWindow((_x, y) =>
        rail.current?.measureInWindow((_left, top) => setFlyout({ key, y: y - top })),
      );
  };
  const closed = active ? 'current' : 'idle';
  return (
    <SidebarRow ref={row} icon={icon} label={label} look={open ? 'menu' : closed} expanded={open} onPress={toggle} />
  );
}
