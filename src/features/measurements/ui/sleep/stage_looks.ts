import { SleepStage } from '@/models/sleep_stage';
import { AppColors } from '@/resources/app_colors';

interface StageLook {
  /** On the vertical axis of the chart: the deeper the sleep, the lower. */
  level: number;
  color: string;
}

export const stageLooks: Readonly<Record<SleepStage, StageLook>> = {
  [SleepStage.awake]: { level: 7, color: '#ee804c' },
  [SleepStage.rem]: { level: 5, color: '#75bbf9' },
  [SleepStage.light]: { level: 3, color: '#6478e8' },
  [SleepStage.deep]: { level: 1, color: '#252e8b' },
  [SleepStage.sleeping]: { level: 0, color: '#7187f7' },
  [SleepStage.outOfBed]: { level: 0, color: AppColors.success.css },
  [SleepStage.unknown]: { level: 0, color: '#9e9e9e' },
};
