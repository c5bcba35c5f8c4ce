/*
 * Gathers the shop's coupons, combos and campaigns as three tabs on one page. The layout supplies
 * the shop's id, and this is all a tab's content is given, so each of them sees to its own reading
 * and writing.
 */
import { IconPackages, IconSpeakerphone, IconTicket } from '@tabler/icons-react';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { PageFrame } from '@/kit/page/PageFrame';
import { VitrineCampaignsTab } from '../components/VitrineCampaignsTab';
import { VitrineCombosTab } from '../components/VitrineCombosTab';
import { VitrineCouponsTab } from '../components/VitrineCouponsTab';
import { VitrineLayout } from '../components/VitrineLayout';

/**
 * The elements of all three tabs are created here on each render; which of them gets mounted is up
 * to AddressTabs.
 */
export const VitrinePromotionsPage = () => (
  <VitrineLayout>
    {({ id }) => (
      <PageFrame title="Promoções">
        <AddressTabs
          label="Promoções"
          tabs={[
            {
              id: 'cupons',
              label: 'Cupons',
              icon: IconTicket,
              content: <VitrineCouponsTab vitrineId={id} />,
            },
            {
              id: 'combos',
              label: 'Combos',
              icon: IconPackages,
              content: <VitrineCombosTab vitrineId={id} />,
            },
            {
              id: 'campanhas',
              label: 'Campanhas',
              icon: IconSpeakerphone,
              content: <VitrineCampaignsTab vitrineId={id} />,
            },
          ]}
        />
      </PageFrame>
    )}
  </VitrineLayout>
);
