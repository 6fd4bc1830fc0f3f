import type { ContentState } from 'draft-js';
import type { ReactNode } from 'react';
import { toSafeLinkUrl } from '#client/components/documentEditor/linkUrls.ts';
import { LINK_ATTRIBUTES } from '#client/components/documentEditor/textMarkup.ts';
import { classNames } from '#client/utils/classNames.ts';

type DecoratedProps = { contentState: ContentState; entityKey?: string; decoratedText: string; children?: ReactNode };
type LinkAnchorProps = { address: unknown; className?: string; children: ReactNode };

/** Clicks are handled by the text's view, alike with and without an editor. */
const DraftLinkAnchor = ({ address, className, children }: LinkAnchorProps) => (
  <a
    {...LINK_ATTRIBUTES}
    className={classNames('DraftLinkAnchor', className)}
    href={toSafeLinkUrl(address)}
    draggable={false}
  >
    {children}
  </a>
);

export const HyperlinkAnchor = ({ contentState, entityKey, children }: DecoratedProps) => (
  <DraftLinkAnchor address={entityKey && contentState.getEntity(entityKey).getData()?.url}>{children}</DraftLinkAnchor>
);

export const AutolinkAnchor = ({ decoratedText, children }: DecoratedProps) => (
  <DraftLinkAnchor address={decoratedText} className="autolink">
    {children}
  </DraftLinkAnchor>
);
