import { rootNavigator } from '@/core/navigation/navigator';
import { ProgressBarWidget } from '@/core/ui/progress_bar.widget';
import { ItemPatientWidget, ItemType } from '@/features/patients/ui/item_patient.widget';
import { SharedListAvatarWidget } from '@/features/sharing/ui/shared_list_avatar.widget';
import { AvailableSurveyModel } from '@/features/surveys/data/available_survey.model';
import { CompletePhraseInputTypeEnum } from '@/features/surveys/data/question.model';
import { ChooseSurveyCategoryDialog } from '@/features/surveys/ui/choose_survey_category.dialog';
import { EndSurveyDialog } from '@/features/surveys/ui/end_survey.dialog';
import { InformationCardSurveyWidget } from '@/features/surveys/ui/information_card_survey.widget';
import { ItemSurveyWidget } from '@/features/surveys/ui/item_survey.widget';
import { QuestionOptionsSurveyWidget } from '@/features/surveys/ui/question_options_survey.widget';
import { SentenceQuestionSurveyWidget } from '@/features/surveys/ui/sentence_question_survey.widget';
import { AppColors } from '@/resources/app_colors';
import type { Group } from '../group';
import { Kept } from '../kept';

const survey = new AvailableSurveyModel({
  title: 'How do you get on with your medication?',
  category: 'Heart',
});

const person = {
  name: 'Anna Lindqvist',
  subtitle: 'Rosewood Health Centre',
  subtitleSize: 16,
  imageUrl: null,
  onTap: () => {},
};

const option = (text: string, isSelected?: boolean) => (
  <QuestionOptionsSurveyWidget
    text={text}
    textSize={18}
    isSelected={isSelected}
    name="example"
    onTap={() => {}}
  />
);

const sentence = (type: CompletePhraseInputTypeEnum, parts: string[]) => (
  <Kept start={parts.slice(1).map(() => '')}>
    {(answers, keep) => (
      <SentenceQuestionSurveyWidget
        typeInputSentence={type}
        sentenceParts={parts}
        sentenceAnswers={answers}
        onChanged={(text, blank) => keep(answers.with(blank, text))}
      />
    )}
  </Kept>
);

export default {
  specimens: {
    'A survey, due today': (
      <InformationCardSurveyWidget
        isNew
        title="Swollen feet and short breath"
        startDate="2026-03-07T08:00:00"
        endDate={new Date().toISOString()}
        numberOfQuestions={5}
        showsNumberOfQuestions
      />
    ),
    Answers: (
      <div className="flex flex-col gap-12">
        {option('Never', false)}
        {option('I find the boxes and blisters hard to open, or can’t read what is written on them', true)}
        {option('Only to read')}
      </div>
    ),
    'Blanks in a sentence': sentence(CompletePhraseInputTypeEnum.textCompletePhrase, [
      '',
      ' mg in the morning, ',
      ' mg at night',
    ]),
    'Blanks with labels': sentence(CompletePhraseInputTypeEnum.multipleInputs, ['', ' kg', ' cm']),
    'Free text': sentence(CompletePhraseInputTypeEnum.textArea, ['', ' ']),
    'Rows of the catalogue': (
      <>
        <ItemSurveyWidget survey={survey} onTap={() => {}} />
        <ItemSurveyWidget survey={survey} onTap={() => {}} isSelectable isSelected />
      </>
    ),
    People: (
      <>
        <ItemPatientWidget {...person} itemType={ItemType.check} isChecked />
        <ItemPatientWidget {...person} itemType={ItemType.list} subtitle="" news="new message" />
        <ItemPatientWidget {...person} itemType={ItemType.remove} />
        <ItemPatientWidget
          {...person}
          itemType={ItemType.call}
          statusColor={AppColors.goodGreen}
          onActionTap={() => {}}
          actionLabel="Call"
        />
      </>
    ),
    'Shared with': (
      <SharedListAvatarWidget label="shared with" imageUrls={[null, null, null]} onTap={() => {}} />
    ),
    'Steps of a walk': <ProgressBarWidget unfilledWidth={100} />,
  },
  dialogs: {
    'The end of a survey': () =>
      rootNavigator.showDialog(() => <EndSurveyDialog />, { isDismissible: false, transition: 'panel' }),
    Categories: () =>
      rootNavigator.showDialog(() => (
        <ChooseSurveyCategoryDialog
          possibleCategories={['Heart', 'Lungs', 'Medication']}
          selectedCategories={['Lungs']}
          onSelected={console.info}
        />
      )),
  },
} satisfies Group;
