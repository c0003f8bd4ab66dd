import { ConfigHolder } from '@/core/configuration/config_holder';
import { joinAddress } from '@/network/request_encoding';

/** The server's page that asks whether somebody is a person. */
export const captchaPageUrl = () => joinAddress(ConfigHolder.apiUrl, '/Captcha.jsp');
