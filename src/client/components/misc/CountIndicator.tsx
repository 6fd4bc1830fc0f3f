import { classNames } from '../../utils/classNames.ts';
import './CountIndicator.scss';

export function CountIndicator({ count, hide, badge }: { count?: number; hide?: boolean; badge?: boolean }) {
  if (hide || !count) return null;
  return <span className={classNames('CountIndicator', { badge })}>{count}</span>;
}
