import { compact, escape as escapeHtml } from 'es-toolkit';
import { APP_NAME } from '#common/config/clientConfig.ts';
import type { MailedCode } from '../auth/mailedCodes.ts';

/** Somebody's own words, or a list: set apart from what the application says. Absent without a line. */
type MailExcerpt = { title?: string; lines: readonly (string | undefined)[] };

/** Plain texts throughout. The button leads to a path of this service, or to an address on its files' origin. */
export type MailContent = {
  subject: string;
  /** Stands above the text in place of the subject. */
  heading?: string;
  paragraphs: (string | MailExcerpt)[];
  button: { label: string; path: string };
  unsubscribePath?: string;
  /** What the button's link needs. The mail is not sent once the code is used, or the time has come. */
  code?: MailedCode;
  endsAt?: number;
};

// Mail programs drop style sheets, and some of them everything that is newer than tables.
const SANS = "font-family:Inter,'Segoe UI',Roboto,Helvetica,Arial,sans-serif";
const SERIF = "font-family:'Source Serif 4',Georgia,serif";
const STYLES = {
  ground: `padding:24px 12px;background:#ebedee;color:#1b2536;${SANS};font-size:15px;line-height:1.5;overflow-wrap:anywhere`,
  sheet: 'width:100%;max-width:560px;margin:0 auto;border-collapse:separate;background:#ffffff;border-radius:14px',
  content: 'padding:28px 28px 32px',
  name: `margin:0 0 20px;color:#5f6672;${SERIF};font-size:15px;font-weight:600`,
  heading: `margin:0 0 12px;${SERIF};font-size:22px;font-weight:600;line-height:1.25`,
  paragraph: 'margin:0 0 12px',
  excerpt: 'margin:0 0 12px;padding:12px 16px;background:#f4f5f6;border-radius:6px',
  button:
    'display:inline-block;margin-top:12px;padding:10px 18px;background:#1b2536;border-radius:6px;color:#ffffff;font-weight:600;text-decoration:none',
  footer: 'max-width:560px;margin:16px auto 0;color:#5f6672;font-size:13px;text-align:center',
  quietLink: 'color:#5f6672',
};

const renderText = (text: string) => escapeHtml(text).replaceAll('\n', '<br>');

function renderPart(part: string | MailExcerpt) {
  if (typeof part === 'string') return `<p style="${STYLES.paragraph}">${renderText(part)}</p>`;
  const lines = compact(part.lines).map(renderText);
  if (lines.length === 0) return '';
  const title = part.title ? `<strong>${renderText(part.title)}</strong><br>` : '';
  return `<div style="${STYLES.excerpt}">${title}${lines.join('<br>')}</div>`;
}

const renderFooter = (unsubscribeLink: string) =>
  `<p style="${STYLES.footer}"><a style="${STYLES.quietLink}" href="${escapeHtml(unsubscribeLink)}">Unsubscribe</a> from emails like this one</p>`;

export function renderMail(content: MailContent, link: string, unsubscribeLink?: string) {
  const { subject, heading = subject, paragraphs, button } = content;
  return `<div style="${STYLES.ground}">
<table role="presentation" cellpadding="0" cellspacing="0" style="${STYLES.sheet}"><tr><td style="${STYLES.content}">
<p style="${STYLES.name}">${APP_NAME}</p>
<h1 style="${STYLES.heading}">${escapeHtml(heading)}</h1>
${paragraphs.map(renderPart).join('\n')}
<a style="${STYLES.button}" href="${escapeHtml(link)}">${escapeHtml(button.label)}</a>
</td></tr></table>
${unsubscribeLink ? renderFooter(unsubscribeLink) : ''}
</div>`;
}

/** For mail programs that show no markup. */
export function renderPlainMail({ heading, paragraphs, button }: MailContent, link: string, unsubscribeLink?: string) {
  const parts = paragraphs.map((part) =>
    typeof part === 'string' ? part : compact([part.title, ...part.lines]).join('\n'),
  );
  const footer = unsubscribeLink && `Unsubscribe from emails like this one:\n${unsubscribeLink}`;
  return compact([heading, ...parts, `${button.label}:\n${link}`, footer]).join('\n\n');
}
