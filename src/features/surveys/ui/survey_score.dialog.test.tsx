import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { getIt, register } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { showDialog } from '@/core/testing/show_dialog';
import { AppColors } from '@/resources/app_colors';
import { SurveyModel } from '../data/survey.model';
import type { SurveysRepository } from '../data/surveys.repository';
import { SurveyController } from '../domain/survey.controller';
import { SurveyScoreDialog } from './survey_score.dialog';

const session = (idSession: number) =>
  new SurveyModel({
    ...{ idSession, idQuiz: 7, type: 'LIKERT', state: 'SUBMITTED', groups: [], orderedQuestions: [] },
    ...{ score: idSession * 10, dateSubmitted: `2026-03-0${idSession}T08:05:00` },
  });
const eight = [1, 2, 3, 4, 5, 6, 7, 8].map(session);

async function showScores() {
  const repository = { getSurveys: async () => eight } as unknown as SurveysRepository;
  register(SurveyController, () => new SurveyController(repository));
  await showDialog(<SurveyScoreDialog survey={eight[2]!} color={AppColors.darkBlue} />);
  sessionManager.credentials = sessionManager.credentials.copyWith({ username: 'anna' });
  const controller = getIt(SurveyController);
  await controller.getSurveys();
  await controller.buildGraphPoints(7);
  return controller;
}

/** From the middle of the chart, so far to the side. */
function drag(pixels: number) {
  const chart = page.getByRole('img').element();
  const { left, top, width, height } = chart.getBoundingClientRect();
  const at = (x: number) => ({ bubbles: true, clientX: left + width / 2 + x, clientY: top + height / 2 });
  chart.dispatchEvent(new PointerEvent('pointerdown', at(0)));
  chart.dispatchEvent(new PointerEvent('pointermove', at(pixels)));
  chart.dispatchEvent(new PointerEvent('pointerup', at(pixels)));
}

test('a swipe turns the pages of scores, and a touch with a trembling hand reads one', async () => {
  const controller = await showScores();
  await expect.element(page.getByText('2 to 8 Mar')).toBeVisible();
  drag(8);
  await expect.element(page.getByText('50', { exact: true })).toBeVisible();
  await expect.element(page.getByText('2 to 8 Mar')).toBeVisible();
  drag(-120);
  await expect.element(page.getByText('2 to 8 Mar')).toBeVisible();
  drag(120);
  await expect.element(page.getByText('1 March')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Earlier' })).not.toBeInTheDocument();
  await page.getByRole('button', { name: 'Later' }).click();
  await expect.element(page.getByText('2 to 8 Mar')).toBeVisible();

  // A questionnaire without scores doesn't show another one's.
  await controller.buildGraphPoints(9);
  await expect.element(page.getByText('There are no scores to show.')).toBeVisible();
  await expect.element(page.getByRole('img')).not.toBeInTheDocument();
});
