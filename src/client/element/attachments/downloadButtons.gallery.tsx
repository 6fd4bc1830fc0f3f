import { ProgressBar } from '../../components/loaders/ProgressBar.tsx';
import { Specimen } from '../../gallery/Specimen.tsx';
import { DownloadButton } from './DownloadButton.tsx';
import { DownloadOpenLinkInBrowserButton } from './DownloadOpenLinkInBrowserButton.tsx';
import { OpenLinkInElementModalButton } from './OpenLinkInElementModalButton.tsx';

const url = URL.createObjectURL(new Blob(['Water the figs. '.repeat(200_000)], { type: 'text/plain' }));
const element = { id: 'plan', content: { file: { type: 'TEXT' } } };

export const Downloads = () => (
  <>
    <Specimen label="File links" stacked>
      <div>
        <DownloadButton url={url} filename="plan.txt">
          Download
        </DownloadButton>
        <DownloadOpenLinkInBrowserButton url={url} divider=" · ">
          Open
        </DownloadOpenLinkInBrowserButton>
        <OpenLinkInElementModalButton element={element} divider=" · ">
          Preview
        </OpenLinkInElementModalButton>
      </div>
      <DownloadButton url="blob:missing">Missing file</DownloadButton>
    </Specimen>
    <Specimen label="Progress" stacked>
      <ProgressBar percentageComplete={40} />
      <ProgressBar barbershop animate />
    </Specimen>
  </>
);
