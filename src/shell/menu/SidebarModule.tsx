import { useRouter } from 'expo-router';
import { View } from 'react-native';

import { Pill } from '@/kit/display/Pill';

import { CountBadge } from './CountBadge';
import { moduleNote } from './moduleNote';
import type { ShellModule } from './modules';
import { isModuleActive } from './navigation';
import { openModule } from './openModule';
import { SidebarRow } from './SidebarRow';
import { SoonPill } from './SoonPill';
import { useApprovalBadge } from './useApprovalBadge';

interface SidebarModuleProps {
  module: ShellModule;
  path: string;
  label?: string;
  tag?: string;
}

export function SidebarModule({ module, path, label, tag }: SidebarModuleProps) {
  const router = useRouter();
  const approvals = useApprovalBadge();
  const waiting = module.key === 'approvals' ? approvals : 0;
  const selected = isModuleActive(module, path);
  const end = () => {
    if (module.href === undefined) return <SoonPill />;
    if (tag !== undefined) {
      return (
        <View>
          <Pill label={tag} tone="brand" />
        </View>
      );
    }
    return waiting > 0 && <CountBadge count={waiting} />;
  };
  return (
    <SidebarRow
      icon={module.icon}
      label={label ?? module.label}
      look={selected ? 'current' : 'idle'}
      selected={selected}
      onPress={() => openModule(router, module, true)}
      also={tag ?? moduleNote(module, waiting)}
      end={end()}
      badge={waiting > 0 && <CountBadge count={waiting} style={{ position: 'absolute', top: 4, right: 2 }} />}
    />
  );
}
