const WELCOME_STYLE = 'font: 18px "Source Serif 4", Times, serif';
const SCREENSHOT_SIZE = { width: 1920, height: 1080 };

export const logWelcome = () =>
  console.info('%cWelcome to %cQuorvine', WELCOME_STYLE, `${WELCOME_STYLE}; font-weight: 600; color: #f4511c`);

/** Offers `_toggleScreenshotMode()` in the console of the desktop window. */
export function installScreenshotMode(mountNode: HTMLElement) {
  Object.assign(window, {
    _toggleScreenshotMode() {
      window.resizeTo(SCREENSHOT_SIZE.width, SCREENSHOT_SIZE.height);
      mountNode.classList.toggle('screenshot-mode');
    },
  });
}
