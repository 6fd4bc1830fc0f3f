import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { TransitionGroup } from '../animations/TransitionGroup.tsx';
import { ModalManager } from './ModalManager.tsx';
import { MODAL_TRANSITION } from './modalConstants.ts';

/** Shows the matched child route over the board, and gives it `close`. */
export function RouteModalManager({ routes, children }: Pick<RouteViewProps, 'routes' | 'children'>) {
  if (routes.some(({ path }) => path === ROUTE_PATHS.MOBILE)) return null;

  const route = children?.props.route;
  if (route?.noTransition) return <ModalManager className="no-transition">{children}</ModalManager>;

  return (
    <TransitionGroup {...MODAL_TRANSITION}>
      <ModalManager key={route?.notModal ? 'notModal' : 'modal'} opensByItself={!!route?.opensByItself}>
        {children}
      </ModalManager>
    </TransitionGroup>
  );
}
