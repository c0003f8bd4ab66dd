/** The application's own, beside the text and in the phone's status bar; there only the shape counts. */
export const notificationPictures = { icon: '/notification-icon.png', badge: '/notification-badge.png' };
