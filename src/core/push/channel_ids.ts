export const callChannelId = 'incomming_call_channel';
export const messageChannelId = 'high_importance_channel';
