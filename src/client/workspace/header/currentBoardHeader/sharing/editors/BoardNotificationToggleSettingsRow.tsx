import { useBoardSubscription } from '../../../../../notifications/preferences/useBoardSubscription.ts';
import { SettingsRow } from '../../../../../user/account/accountModal/settingsParts/SettingsRow.tsx';

export function BoardNotificationToggleSettingsRow({ boardId }: { boardId: string }) {
  const [isSubscribed, setSubscribed] = useBoardSubscription(boardId);
  return <SettingsRow label="Notify me when someone edits this board" active={isSubscribed} onChange={setSubscribed} />;
}
