import type { BackupFile } from '@/devicedb/backup/readBackup';
import { counted, fmt } from '@/rules/fmt';

const REPLACES = 'This REPLACES all current data on this device with the backup. This cannot be undone.';
/** A modified backup may contain any number of them, with names of any length. */
const NAMES_SHOWN = 10;
const LONGEST_NAME = 60;

/**
 * Says which shop would be restored, from when, and who would have all rights in it: a modified backup can make anyone
 * an owner.
 */
export function restoreQuestion(backup: Pick<BackupFile, 'shopName' | 'exportedAt' | 'owners'>): string {
  return [REPLACES, [originOf(backup), ownersOf(backup)].filter(Boolean).join(' ')].filter(Boolean).join('\n\n');
}

function originOf({ shopName, exportedAt }: Pick<BackupFile, 'shopName' | 'exportedAt'>): string {
  const shop = shown(shopName);
  const moment = Number.isNaN(Date.parse(exportedAt)) ? '' : fmt.dateTime(exportedAt);
  if (!shop && !moment) return '';
  return `The backup ${shop && `of “${shop}” `}was made ${moment ? `on ${moment}` : 'at an unknown time'}.`;
}

function ownersOf({ owners }: Pick<BackupFile, 'owners'>): string {
  if (owners.length === 0) return '';
  const names = owners.slice(0, NAMES_SHOWN).map(shown);
  const others = owners.length - names.length;
  const more = others > 0 ? ` and ${fmt.count(others)} more` : '';
  return `The backup has ${counted(owners.length, 'active owner')}: ${names.join(', ')}${more}.`;
}

function shown(name: string): string {
  return name.trim().replace(/\s+/g, ' ').slice(0, LONGEST_NAME);
}
