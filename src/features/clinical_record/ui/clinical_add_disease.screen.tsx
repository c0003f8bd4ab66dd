import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { AsyncInputWidget } from '@/core/ui/async_input.widget';
import { CheckboxWidget } from '@/core/ui/checkbox.widget';
import { FormScreen } from '@/core/ui/form_screen';
import { LabelShowMoreWidget } from '@/core/ui/label_show_more.widget';
import * as Utils from '@/utils/utils';
import { ClinicalAddDiseaseController } from '../domain/clinical_add_disease.controller';
import { FieldHeading } from './field_heading';
import { PastDateField } from './past_date_field';

export const page = (): Page => ({
  Screen: ClinicalAddDiseaseScreen,
  controller: new ClinicalAddDiseaseController(),
});

/** Shorter texts find too much. */
const shortestQuery = 4;

/** Adds a disease to a patient's record. */
function ClinicalAddDiseaseScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(ClinicalAddDiseaseController);
  const seeAll = () =>
    rootNavigator.pushNamed('/choose_disease_screen', {
      onDiseaseSelectedKey: (levels) => controller.setSelectedDiseaseLevels(levels),
    });
  return (
    <FormScreen
      title={texts.text('addDiseaseScreen.title')}
      subtitle={controller.patientName}
      keepText={texts.text('addDiseaseScreen.keep')}
      errorText={texts.text('addDiseaseScreen.errorAdding')}
      patientName={controller.patientName}
      canKeep={controller.canKeep}
      missingText={controller.selectedDisease ? '' : texts.text('addDiseaseScreen.missing')}
      onKeep={() => controller.addDisease()}
    >
      <div className="flex flex-col gap-16 px-20 pt-8 pb-20">
        <LabelShowMoreWidget
          label={texts.text('addDiseaseScreen.seeAll')}
          onTap={() => void seeAll().catch(Utils.logFailure)}
        />
        <DiseaseField controller={controller} />
        <CheckboxWidget
          label={texts.text('addDiseaseScreen.chronicDisease')}
          value={controller.isChronic}
          onTap={() => controller.toggleChronicDisease()}
        />
        <FieldHeading label={texts.text('addDiseaseScreen.diagnosedOn')} />
        <PastDateField
          date={controller.diagnosticDate}
          onSelected={(date) => controller.setDiagnosticDate(date)}
        />
      </div>
    </FormScreen>
  );
}

function DiseaseField({ controller }: { controller: ClinicalAddDiseaseController }) {
  const texts = useLocalizations();
  const { diseaseText, levelsAbove } = controller;
  return (
    <div>
      <AsyncInputWidget
        hint={texts.text('addDiseaseScreen.disease')}
        noItemsText={texts.text(
          `addDiseaseScreen.${diseaseText.length < shortestQuery ? 'keepTyping' : 'diseaseNotFound'}`,
        )}
        initialText={diseaseText}
        onChanged={(text) => controller.setDiseaseText(text)}
        suggestionsCallback={(text) => (text.length < shortestQuery ? [] : controller.searchDisease(text))}
        itemBuilder={({ description }) => description}
        onSuggestionSelected={(disease) => controller.setSelectedDisease(disease)}
      />
      {levelsAbove.map(({ code, description }) => (
        <p key={code} className="px-16 pt-4 text-14 text-dark-blue/75">
          {description}
        </p>
      ))}
    </div>
  );
}
