/*
 * Describes the weather that is told to the band: current conditions, a forecast, the known places
 * and the preferences. Weather is the root; the current weather and the forecast each carry their
 * own WeatherMetadata. Measured values are mostly a whole number with its unit as text.
 */
import { bool, float, message, sint32, string, uint32 } from './message';

export const WeatherMetadata = message('WeatherMetadata', {
  publicationTimestamp: [1, string],
  cityName: [2, string],
  locationName: [3, string],
  locationKey: [4, string],
  isCurrentLocation: [5, bool],
});

/**
 * The value must be whole: 21.5 makes writing throw, so callers round first. Pressure is a plain
 * float and may have a fraction.
 */
export const WeatherUnitValue = message('WeatherUnitValue', {
  unit: [1, string],
  value: [2, sint32],
});

export const WeatherWarning = message('WeatherWarning', {
  type: [1, string],
  level: [2, string],
  title: [3, string],
  description: [4, string],
  id: [5, string],
});

export const WeatherWarnings = message('WeatherWarnings', {
  warning: [1, [WeatherWarning]],
});

export const WeatherCurrent = message('WeatherCurrent', {
  metadata: [1, WeatherMetadata],
  weatherCondition: [2, uint32],
  temperature: [3, WeatherUnitValue],
  humidity: [4, WeatherUnitValue],
  wind: [5, WeatherUnitValue],
  uv: [6, WeatherUnitValue],
  aqi: [7, WeatherUnitValue],
  warning: [8, WeatherWarnings],
  pressure: [9, float],
});

/**
 * Written as signed numbers: from -5 to 5 becomes 08 09 10 0a. The codec does not check that
 * `from` is the lower one.
 */
export const WeatherRange = message('WeatherRange', {
  from: [1, sint32],
  to: [2, sint32],
});

export const WeatherSunriseSunset = message('WeatherSunriseSunset', {
  sunrise: [1, string],
  sunset: [2, string],
});

/**
 * An entry holds no date, so its place in ForecastEntries has to be kept. WeatherRange has no unit
 * either; the symbol for the temperatures stands beside it.
 */
export const ForecastEntry = message('ForecastEntry', {
  aqi: [1, WeatherUnitValue],
  conditionRange: [2, WeatherRange],
  temperatureRange: [3, WeatherRange],
  temperatureSymbol: [4, string],
  sunriseSunset: [5, WeatherSunriseSunset],
  wind: [6, WeatherUnitValue],
});

export const ForecastEntries = message('ForecastEntries', {
  entry: [1, [ForecastEntry]],
});

export const WeatherForecast = message('WeatherForecast', {
  metadata: [1, WeatherMetadata],
  entries: [2, ForecastEntries],
});

export const WeatherLocation = message('WeatherLocation', {
  code: [1, string],
  name: [2, string],
});

export const WeatherLocations = message('WeatherLocations', {
  location: [1, [WeatherLocation]],
});

export const WeatherPrefs = message('WeatherPrefs', {
  temperatureScale: [1, uint32],
  weatherWarningsEnabled: [2, uint32],
});

export const Weather = message('Weather', {
  current: [1, WeatherCurrent],
  forecast: [2, WeatherForecast],
  locations: [4, WeatherLocations],
  location: [5, WeatherLocation],
  prefs: [6, WeatherPrefs],
});
