import { Link, type LinkProps } from '../../routing/Link.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { getIsElectronSelector } from './electronSelector.ts';

/** A link to a page that only the web application has: the desktop app opens it in the browser. */
export function ElectronLink(props: LinkProps) {
  const isDesktop = useAppSelector(getIsElectronSelector);
  if (!isDesktop) return <Link {...props} />;

  const { to, className, onClick, children } = props;
  const href = `${getClientConfig().urlBase ?? ''}${to}`;
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className={className} onClick={onClick}>
      {children}
    </a>
  );
}
