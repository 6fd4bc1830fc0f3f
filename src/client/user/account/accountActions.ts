import { pick } from 'es-toolkit';
import type { Credentials } from '#common/api/accountApi.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import type { UserSettings } from '#common/users/userModel.ts';
import { leaveEndedSession } from '../../auth/authLogoutActions.ts';
import { watchSession } from '../../auth/authService.ts';
import { cleanElementAttachment } from '../../element/attachments/attachmentActions.ts';
import { showAttachmentErrors } from '../../element/attachments/upload.ts';
import { uploadImageAttachment } from '../../element/attachments/uploadActions.ts';
import { redirectToLogin } from '../../routing/navigationActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { mediaService } from '../../utils/services/mediaService.ts';
import { updateCurrentUser } from '../currentUserActions.ts';
import { getCurrentUserId } from '../currentUserSelector.ts';
import { requestAccountDeletion, requestEmailChange } from './accountService.ts';

export const saveSettings = (settings: UserSettings) => updateCurrentUser({ changes: { settings } });

export function changeName(typed: { givenName: string; familyName: string }) {
  const [givenName, familyName] = [typed.givenName.trim(), typed.familyName.trim()];
  return updateCurrentUser({ changes: { name: { givenName, familyName, displayName: `${givenName} ${familyName}` } } });
}

export const changeEmail =
  (credentials: Credentials): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const user = await requestEmailChange(credentials);
    dispatch(updateCurrentUser({ changes: pick(user, ['email', 'newEmail', 'isEmailVerified']), sync: false }));
  };

/** Never rejects: a failure is told to the user, who keeps the picture they had. */
export const changeAvatar =
  (file: File): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isSameSession = watchSession();
    const userId = getCurrentUserId(getState());
    const imageType = IMAGE_TYPES.AVATAR;
    const url = (await dispatch(uploadImageAttachment(userId, file, { imageType })))?.original;
    if (!url) return;

    try {
      const { data: image } = await mediaService.image.resizeImage({ url, imageType });
      if (isSameSession()) dispatch(updateCurrentUser({ changes: { image } }));
    } catch {
      dispatch(showAttachmentErrors(['The image failed to upload']));
      dispatch(cleanElementAttachment(userId));
    }
  };

export const removeAvatar = () => updateCurrentUser({ changes: { image: null } });

export const deleteAccount =
  (password: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    await requestAccountDeletion(password);
    dispatch(leaveEndedSession());
    // The sign-in form gets no way back: whoever signs in next must not land on the page that deletes their account.
    dispatch(redirectToLogin());
  };
