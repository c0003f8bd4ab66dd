import { useController } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { AddMeasurementController } from '../domain/add_measurement.controller';

/** Follows the one controller that all screens share on which people measure. */
export const useAddMeasurement = () => useController(getIt(AddMeasurementController));
