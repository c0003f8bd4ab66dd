/** The person's own HTTP proxy. */
export interface ProxyModel {
  readonly isEnabled: boolean;
  readonly ip: string;
  readonly port: string;
}
