import type { FoodLabelers } from './food_labelers';

/** No such model comes with a browser. */
export const noFoodLabelers: FoodLabelers = {
  isSupported: false,
  open() {
    throw new Error('This phone does not recognise foods');
  },
};
