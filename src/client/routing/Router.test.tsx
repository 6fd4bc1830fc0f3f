import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it } from 'vitest';
import { createAppStore } from '../store/createAppStore.ts';
import { createStoreHistory, historyMiddleware } from '../store/history.ts';
import { Link } from './Link.tsx';
import { lazyView } from './lazyView.tsx';
import type { RouteRecord, RouteViewProps } from './matchRoutes.ts';
import { Router } from './Router.tsx';
import { useLocation } from './routerHooks.ts';
import { push } from './routingActions.ts';

const Board = ({ children }: RouteViewProps) => (
  <main data-overlay={children?.props.route.overlay}>
    <Link to="/element/e1?page=2" activeClassName="active">
      Open
    </Link>
    {children}
  </main>
);

const Modal = ({ routeParams }: RouteViewProps) => (
  <p>{`${routeParams.elementId}, page ${useLocation().query.page}`}</p>
);

const routes: RouteRecord[] = [
  {
    component: Board,
    childRoutes: [
      { path: '/element/:elementId', component: lazyView(async () => ({ Modal }), 'Modal'), overlay: true },
    ],
  },
  { path: '/:currentBoardId', component: Board },
];

const store = createAppStore([historyMiddleware()]);
createStoreHistory(store);

function renderBoard() {
  store.dispatch(push('/b1'));
  render(
    <Provider store={store}>
      <Router routes={routes} />
    </Provider>,
  );
}

it('opens a lazily loaded child route over a view that stays mounted', async () => {
  renderBoard();
  const board = screen.getByRole('main');
  expect(screen.getByRole('link').className).toBe('');

  await act(async () => fireEvent.click(screen.getByRole('link')));

  await screen.findByText('e1, page 2');
  expect(window.location.pathname).toBe('/element/e1');
  expect(screen.getByRole('main')).toBe(board);
  expect(board.dataset.overlay).toBe('true');
  expect(screen.getByRole('link').className).toBe('active');
});

it('leaves a click with a modifier key to the browser', () => {
  renderBoard();
  expect(fireEvent.click(screen.getByRole('link'), { ctrlKey: true })).toBe(true);
  expect(window.location.pathname).toBe('/b1');
});
