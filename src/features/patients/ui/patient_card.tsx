import { useLocalizations } from '@/core/domain/use_controller';
import { sessionManager } from '@/core/session/session_manager';
import { AppImage } from '@/core/ui/app_image';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';
import type { PatientModel } from '@/models/patient.model';
import type { PatientController } from '../domain/patient.controller';
import { healthOf } from '../domain/patient_health';
import { TabType } from '../domain/tab_type';
import { openTapped } from './open_patient';

const healthLooks = {
  critical: { label: 'patientsTab.critical', color: 'bg-alert' },
  alert: { label: 'patientsTab.alert', color: 'bg-readable-yellow' },
  good: { label: 'patientsTab.good', color: 'bg-readable-green' },
} as const;

interface PatientCardProps {
  patient: PatientModel;
  controller: PatientController;
}

/** One of a carer's patients, coloured by how they are doing. */
export function PatientCard({ patient, controller }: PatientCardProps) {
  const texts = useLocalizations();
  const { label, color } = healthLooks[healthOf(controller.statusOf(patient))];
  const firstTab = sessionManager.hasProfile(['SUP', 'VOL']) ? TabType.userData : TabType.home;
  return (
    <button
      type="button"
      className="flex min-h-72 w-full items-center gap-12 border-main-blue/15 border-b px-20 py-8 text-left"
      data-testid="patient_tab_card"
      onClick={() => openTapped(patient, firstTab, 'list')}
    >
      <CircleAuthorizedImage path={patient.imgUrl} size={48} />
      <span className="min-w-0 grow">
        <b className="block wrap-anywhere">{patient.name}</b>
        <span className="block text-14 wrap-anywhere text-dark-blue/75">{patient.institutionName}</span>
      </span>
      {!sessionManager.hasProfile(['VOL']) && (
        <span className={`grid size-32 shrink-0 place-items-center rounded-32 text-white ${color}`}>
          <AppImage asset="assets/images/health.svg" className="size-22" label={texts.text(label)} />
        </span>
      )}
    </button>
  );
}
