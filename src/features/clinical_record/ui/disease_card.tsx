import { lightFormat } from 'date-fns';
import { useLocalizations } from '@/core/domain/use_controller';
import * as Utils from '@/utils/utils';
import type { DiseaseModel } from '../data/disease.model';
import { RecordRow } from './record_row';

/** A disease, and since when it is known. */
export function ClinicalDataScreenDiseaseCard({ disease }: { disease: DiseaseModel }) {
  const texts = useLocalizations();
  const { classification, classificationCode, startDate, chronic } = disease;
  const day = startDate && Utils.dateLabel(startDate, (date) => lightFormat(date, 'dd-MM-yyyy'));
  return (
    <RecordRow
      icon={chronic ? 'assets/images/chronic-disease.svg' : 'assets/images/disease.svg'}
      colors={chronic ? 'bg-error-red/15 text-alert' : 'bg-dark-blue/15 text-dark-blue/75'}
      title={classification?.description ?? classificationCode ?? ''}
      subtitle={day ? `${texts.text('clinicalDataScreen.diagnosedOn')} ${day}` : ''}
    />
  );
}
