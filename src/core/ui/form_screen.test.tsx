import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { rootNavigator } from '../navigation/navigator';
import { sessionManager } from '../session/session_manager';
import { showDialog } from '../testing/show_dialog';
import { FormScreen } from './form_screen';

test('whoever closes a form while it is being saved is led nowhere, and still hears when that fails; nobody else does', async () => {
  const answers: ((isSaved: boolean) => void)[] = [];
  const onKeep = () => new Promise<boolean>((resolve) => void answers.push(resolve));
  const onKept = vi.fn();
  const form = (
    <FormScreen
      {...{ title: 'Note', keepText: 'Save', errorText: 'Not saved', patientName: 'Anna', onKeep, onKept }}
      canKeep
    >
      {null}
    </FormScreen>
  );
  const saveAndClose = async () => {
    await page.getByRole('button', { name: 'Save' }).click();
    rootNavigator.handleBack();
  };
  const signIn = (username: string) => {
    sessionManager.credentials = sessionManager.credentials.copyWith({ username });
  };
  signIn('marco');
  await showDialog(form, { barrier: 'hidden' });
  await saveAndClose();
  for (const _ of ['second', 'third']) {
    await expect.element(page.getByRole('button', { name: 'Save' })).not.toBeInTheDocument();
    void rootNavigator.showDialog(() => form, { barrier: 'hidden' });
    await saveAndClose();
  }
  answers[0]!(true);
  signIn('tessa');
  answers[1]!(false);
  await new Promise((resolve) => setTimeout(resolve));
  signIn('marco');
  answers[2]!(false);
  await expect.element(page.getByText('Anna: Not saved')).toBeVisible();
  expect(page.getByText('Not saved').elements()).toHaveLength(1);
  expect(onKept).not.toHaveBeenCalled();
});

test('what is being saved stays as it is, and can be changed once that has failed', async () => {
  const answer = Promise.withResolvers<boolean>();
  await showDialog(
    <FormScreen title="Note" keepText="Save" errorText="Not saved" onKeep={() => answer.promise} canKeep>
      <input aria-label="For whom" defaultValue="Anna" />
    </FormScreen>,
    { barrier: 'hidden' },
  );
  const input = page.getByLabelText('For whom');
  const type = async (text: string) => {
    (input.element() as HTMLInputElement).focus();
    await userEvent.keyboard(text);
  };
  await page.getByRole('button', { name: 'Save' }).click();
  await type('bel');
  await expect.element(input).toHaveValue('Anna');
  answer.resolve(false);
  await expect.element(page.getByText('Not saved')).toBeVisible();
  await expect.element(page.getByText('Not saved')).not.toBeInTheDocument();
  await type('bel');
  await expect.element(input).toHaveValue('Annabel');
});
