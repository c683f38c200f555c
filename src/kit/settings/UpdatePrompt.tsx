import Download from 'lucide-react-native/icons/download';

import { isWorkLeft } from '@/client/session/keptWork';
import { isUpdateKnown, useUpdateStore, type UpdateState } from '@/client/updates/useUpdateStore';
import { Button } from '@/kit/controls/Button';
import { Note } from '@/kit/display/Note';
import { useConfirm } from '@/kit/sheets/useConfirm';

import { Section } from './Section';

/** Offers the newer app, where one is known. It restarts the app, which forgets what isn't saved. */
export function UpdatePrompt() {
  const update = useUpdateStore();
  const { confirm, confirmSheet } = useConfirm();
  if (!isUpdateKnown(update)) return null;
  const apply = async () => {
    if (!isWorkLeft()) {
      await update.apply();
      return;
    }
    confirm({
      title: 'Update now?',
      message: 'The app restarts. Finish the sale in the cart and save what you have typed first.',
      confirmLabel: 'Update now',
      cancelLabel: 'Not yet',
      onConfirm: () => void update.apply(),
    });
  };
  return (
    <>
      <UpdateOffer {...update} apply={apply} />
      {confirmSheet}
    </>
  );
}

type UpdateOfferProps = Pick<UpdateState, 'apk' | 'busy' | 'progress' | 'apply'>;

export function UpdateOffer({ apk, busy, progress, apply }: UpdateOfferProps) {
  return (
    <Section
      title="Update available"
      sub={
        apk
          ? 'Android will ask you to confirm the install. Your data stays on this device.'
          : 'The app restarts to finish updating.'
      }
    >
      {apk && apk.notes !== '' && <Note tone="info" text={apk.notes} />}
      <Button
        full
        icon={Download}
        label={labelOf(apk, progress)}
        loading={busy && progress === null}
        disabled={busy}
        onPress={() => void apply()}
      />
    </Section>
  );
}

function labelOf(apk: UpdateOfferProps['apk'], progress: number | null): string {
  if (progress !== null) return `Downloading… ${Math.round(progress * 100)}%`;
  return apk ? `Update to ${apk.version}` : 'Update and restart';
}
