export * from './logging';
export * from './settings';
export * from './supported_profiles';
