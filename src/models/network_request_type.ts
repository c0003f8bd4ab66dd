/**
 * Names the HTTP methods of a request as lower-case strings.
 */
export enum NetworkRequestType {
  delete = 'delete',
  get = 'get',
  patch = 'patch',
  post = 'post',
  put = 'put',
}
