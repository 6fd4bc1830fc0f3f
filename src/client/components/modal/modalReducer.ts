import { fromJS, Map } from 'immutable';
import { changePasswordModalReducer } from '../../auth/modals/changePassword/changePasswordModalReducer.ts';
import { forgottenPasswordModalReducer } from '../../auth/modals/forgottenPassword/forgottenPasswordModalReducer.ts';
import { composeModalReducer } from '../../compose/composeModalReducer.ts';
import { elementModalReducer } from '../../element/modal/elementModalReducer.ts';
import { combineSlices } from '../../store/combineSlices.ts';
import { errorModalReducer } from '../error/errorModalReducer.ts';
import type { ModalAction } from './modalActions.ts';
import { MODAL_CLOSE, MODAL_OPEN, MODAL_SET_STATE, type ModalName, UNNAMED_MODAL } from './modalConstants.ts';

type ActiveModal = ModalName | typeof UNNAMED_MODAL | null;
type ModalStates = Map<string, Map<string, unknown>>;

function activeModalReducer(state: ActiveModal = null, action: ModalAction): ActiveModal {
  switch (action.type) {
    case MODAL_OPEN:
      return action.modalName || UNNAMED_MODAL;
    case MODAL_CLOSE:
      return null;
    default:
      return state;
  }
}

function modalStateReducer(state: ModalStates = Map(), action: ModalAction): ModalStates {
  switch (action.type) {
    case MODAL_OPEN:
    case MODAL_SET_STATE:
      return action.modalName && action.state
        ? state.set(
            action.modalName,
            Map(action.state).map((value) => fromJS(value)),
          )
        : state;
    case MODAL_CLOSE:
      return action.modalName ? state.delete(action.modalName) : state;
    default:
      return state;
  }
}

export const modalReducer = combineSlices({
  activeModal: activeModalReducer,
  modalState: modalStateReducer,
  errorModal: errorModalReducer,
  elementModal: elementModalReducer,
  compose: composeModalReducer,
  forgottenPassword: forgottenPasswordModalReducer,
  changePassword: changePasswordModalReducer,
});
