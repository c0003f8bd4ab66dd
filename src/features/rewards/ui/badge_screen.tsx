import type { ReactNode } from 'react';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';

/** The frame of the screens about badges. */
export const BadgeScreen = ({ title, children }: { title: string; children: ReactNode }) => (
  <main className="flex h-full flex-col bg-main-blue/15">
    <CustomAppBarWidget
      title={title}
      leading={<BackButtonAppBarWidget backgroundColor="bg-white" />}
      backgroundColor=""
    />
    <div className="min-h-0 grow overflow-y-auto rounded-t-30 bg-white p-20">{children}</div>
  </main>
);
