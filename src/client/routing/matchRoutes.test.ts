import { expect, it } from 'vitest';
import { parseQuery } from './locationUtils.ts';
import { matchRoutes, type RouteRecord } from './matchRoutes.ts';
import { buildBoardUrl, ROUTE_PATHS } from './routePaths.ts';

const routes: RouteRecord[] = [
  {
    name: 'frame',
    path: '/',
    childRoutes: [
      {
        name: 'admin',
        path: 'admin',
        childRoutes: [
          { name: 'index', path: '' },
          { name: 'user', path: 'users/:userId' },
          { name: 'unknown', path: '*' },
        ],
      },
      {
        name: 'workspace',
        childRoutes: [
          { name: 'element', path: ROUTE_PATHS.ELEMENT },
          { name: 'board', path: ROUTE_PATHS.BOARD },
        ],
      },
    ],
  },
];

it.each([
  ['/', 'frame', {}],
  ['/admin/', 'frame admin index', {}],
  ['/admin/users/a%20b', 'frame admin user', { userId: 'a b' }],
  ['/admin/users', 'frame admin unknown', {}],
  ['/element/e1', 'frame workspace element', { elementId: 'e1' }],
  ['/b1', 'frame workspace board', { currentBoardId: 'b1' }],
  ['/b1/100%', 'frame workspace board', { currentBoardId: 'b1', slug: '100%' }],
  ['/b1/plan/more', undefined, undefined],
])('matches %s to %s', (pathname, names, params) => {
  const match = matchRoutes(routes, pathname);
  expect(match?.routes.map((route) => route.name).join(' ')).toBe(names);
  expect(match?.params).toEqual(params);
});

it('reads back what a board address was built from', () => {
  const query = { filter_query: '50% & a+b', unset: undefined };
  const url = new URL(buildBoardUrl({ boardId: 'b1', slug: 'a/b?', permissionId: 'link', query }), 'http://host');
  expect(matchRoutes(routes, url.pathname)?.params).toEqual({ currentBoardId: 'b1', slug: 'a/b?' });
  expect(parseQuery(url.search)).toStrictEqual({ filter_query: '50% & a+b', p: 'link' });
});
