import { createContext } from 'react';
import type { PatientDetailsScreenController } from '../domain/patient_details.controller';

/** Lets a part of a patient's record lead to another part. */
export const PatientDetailsContext = createContext<PatientDetailsScreenController | null>(null);
