export enum IceCandidateTestResult {
  success = 'success',
  /** The relays answer, but don't take the credentials. */
  authFailed = 'authFailed',
  notReachable = 'notReachable',
}

/** Which ways out of its network a phone has found for a call. */
export class CandidateTestResultModel {
  private constructor(
    /** Through a relay: works everywhere. */
    readonly hasTurn: boolean,
    /** Straight to the other phone, past a home router. */
    readonly hasStun: boolean,
    readonly result: IceCandidateTestResult,
  ) {}

  static fromRTCI(
    candidates: readonly Pick<RTCIceCandidate, 'candidate'>[],
    { iceServers = [] }: RTCConfiguration,
  ) {
    const types = candidates.map(({ candidate }) => candidate.split(' ')[7]);
    const hasTurn = types.includes('relay');
    const hasStun = types.includes('srflx');
    const isRelayExpected = iceServers
      .map(({ urls }) => [urls].flat()[0] ?? '')
      .some((url) => url.includes('turn:') && !url.includes('?transport=tcp'));
    const failure = hasStun ? IceCandidateTestResult.authFailed : IceCandidateTestResult.notReachable;
    const isMissing = isRelayExpected && !hasTurn;
    return new CandidateTestResultModel(
      hasTurn,
      hasStun,
      isMissing ? failure : IceCandidateTestResult.success,
    );
  }

  toString() {
    return `CandidateTestResultModel(hasTurn: ${this.hasTurn}, hasStun: ${this.hasStun}, result: ${this.result})`;
  }
}
