/** What belongs to a deployment. Each value is replaced by the build setting of the same name. */
export const defaults = {
  VITE_APP_NAME: 'Tavly VIRU',
  VITE_VERSION_NAME: '3.2.3',
  VITE_VERSION_CODE: '302300',
  VITE_APP_ID: '__UNI__6E1F0C2',
  VITE_CLIENT_ID: 'itfdd-pm',
  VITE_LOCALE: 'zh-Hant',

  /**
   * The servers until a site says otherwise; empty for the one that the app itself came from. People sign in at the second,
   * if it is named.
   */
  VITE_ENDPOINT_DEFAULT: '',
  VITE_ENDPOINT_AUTH: '',
  /** Where links to records lead when they are opened outside the app. */
  VITE_MAIN_API_ENDPOINT: '',
  /** The map service that names places, in place of the site's own server, and the key that it knows us by. */
  VITE_MAP_URL: '',
  VITE_MAP_KEY: '',
  /** The script of the service that tells people from programs; empty for the one that the local server plays. */
  VITE_CAPTCHA_SCRIPT: '',
  /** What the script calls the captcha. */
  VITE_CAPTCHA_CONSTRUCTOR: 'Captcha',
  /** What that service knows the app by: where codes are sent, and in public forms. */
  VITE_CAPTCHA_APP_ID: 'account',
  VITE_CAPTCHA_FORM_APP_ID: 'form',
  /** The web build that shows the captcha in a frame; empty for the app's own. */
  VITE_CAPTCHA_WEB_ORIGIN: '',
  /** The sites that the hidden server switch offers: "Name=https://address", separated by commas. */
  VITE_SERVERS: '',
  /** The public form through which a user asks for a custom application. */
  VITE_SHAREID: 'a0d7f3e9c1b5280d6e4f1c9a7b3e5d20',
  /** The web site whose form the custom-application page shows; empty for the site's own server. */
  VITE_CUSTOM_FORM_SITE: '',

  VITE_PRIVACY_POLICY_CN_URL: '',
  VITE_PRIVACY_POLICY_HK_URL: '',
  VITE_PRIVACY_POLICY_EN_URL: '',
  VITE_PRIVACY_POLICY_ID_URL: '',
  VITE_SERVICE_AGREEMENT_CN_URL: '',
  VITE_SERVICE_AGREEMENT_HK_URL: '',
  VITE_SERVICE_AGREEMENT_EN_URL: '',
  VITE_SERVICE_AGREEMENT_ID_URL: '',

  /** The web pages of the account portal, which has its own copies of both documents. */
  VITE_ACCOUNT_PORTAL_URL: '',

  /** The installation packages that the download page offers. */
  VITE_ANDROID_PACKAGE_URL: '',
  VITE_IOS_PACKAGE_URL: '',
  VITE_ANDROID_UPGRADE_URL: '',
  VITE_IOS_UPGRADE_URL: '',
  /** The static host that publishes the app's versions. */
  VITE_VERSION_HOST: '',
  /** What the host app knows this app by. */
  VITE_HOST_APP_ID: '',
  VITE_APP_MAP_IOS: '',
  VITE_APP_MAP_ANDROID: '',
}
