import { useEffect, useState } from 'react';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { closePopupIfOpen } from './popupActions.ts';

export function useClosePopupOnUnmount(popupId: string) {
  const dispatch = useAppDispatch();
  const [firstPopupId] = useState(popupId);
  useEffect(() => () => dispatch(closePopupIfOpen(firstPopupId)), [dispatch, firstPopupId]);
}
