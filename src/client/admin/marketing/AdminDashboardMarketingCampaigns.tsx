import { useState } from 'react';
import type { CampaignData, CampaignSignUp } from '#common/api/adminApi.ts';
import { useAdminData } from '../adminRequests.ts';
import { AdminDashboardForm, AdminField, type FormValues } from '../components/AdminDashboardForm.tsx';
import { AdminDashboardHeader } from '../components/AdminDashboardHeader.tsx';
import { MarketingCampaignResults } from './MarketingCampaignResults.tsx';
import { fetchAllUtmCodes, fetchMarketingCampaignData } from './marketingService.ts';

/** These say how a visitor came, not which advertisement or person brought them. */
const GENERIC_MEDIA = ['direct', 'organic', 'referral'];

export function AdminDashboardMarketingCampaigns() {
  const { data: utmCodes = [] } = useAdminData(fetchAllUtmCodes);
  const [campaign, setCampaign] = useState<CampaignData>();
  const [filterNone, setFilterNone] = useState(false);
  const [filterGeneric, setFilterGeneric] = useState(false);

  async function load({ influencer = '' }: FormValues) {
    setCampaign(undefined);
    setCampaign(await fetchMarketingCampaignData(influencer));
  }

  const isShown = ({ utm: { utm_medium: medium } }: CampaignSignUp) =>
    medium ? !(filterGeneric && GENERIC_MEDIA.includes(medium)) : !filterNone;

  return (
    <>
      <AdminDashboardHeader>
        <h1>Marketing campaigns</h1>
      </AdminDashboardHeader>
      <h2>Choose a campaign</h2>
      <AdminDashboardForm waitsForInput onSubmit={load}>
        <AdminField label="Code" id="influencer" name="influencer" placeholder="UTM code" list="utm-codes" required />
        <datalist id="utm-codes">
          {utmCodes.map((code) => (
            <option key={code} value={code} />
          ))}
        </datalist>
      </AdminDashboardForm>
      <div className="actions">
        <AdminField
          type="checkbox"
          label="Filter (none)"
          title="Leave out sign-ups without a medium"
          checked={filterNone}
          onChange={() => setFilterNone(!filterNone)}
        />
        <AdminField
          type="checkbox"
          label="Filter generic"
          title={`Leave out these media: ${GENERIC_MEDIA.join(', ')}`}
          checked={filterGeneric}
          onChange={() => setFilterGeneric(!filterGeneric)}
        />
      </div>
      {campaign && <MarketingCampaignResults utmCode={campaign.utmCode} signUps={campaign.users.filter(isShown)} />}
    </>
  );
}
