import { useController } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';
import { PatientController } from '@/features/patients/domain/patient.controller';
import type { TaskModel } from '@/models/task.model';
import { patientOf } from '../domain/occurrence';

interface TasksPatientCardProps {
  task: TaskModel;
  /** Of the image, in design units. */
  size?: number;
  className?: string;
}

/** Says to a carer whose task it is. */
export const TasksPatientCard = (props: TasksPatientCardProps) =>
  sessionManager.isPatient ? null : <PatientLine {...props} />;

function PatientLine({ task, size = 40, className = 'text-white' }: TasksPatientCardProps) {
  const { patients } = useController(getIt(PatientController));
  const patient = patients?.find(({ idEntity }) => idEntity === patientOf(task));
  if (!patient) return null;
  return (
    <span className={`flex items-center gap-10 font-bold text-17 ${className}`}>
      <CircleAuthorizedImage path={patient.imgUrl} size={size} />
      {patient.name}
    </span>
  );
}
