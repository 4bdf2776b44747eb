import type { VertoClient, VertoState } from './VertoClient'

/** Customers are heard as they are: their exchange has cleaned the sound already. */
const microphone = { audio: { autoGainControl: false, noiseSuppression: false, echoCancellation: true } }
/** Addresses that take longer to find do not help. */
const longestGathering = 1_500

interface NewCall {
  callID: string
  number: string
  name?: string
  /** What the other side of an incoming call offers. Without it we make the offer when we answer. */
  sdp?: string
}

/** One call, with its sound. */
export class VertoCall {
  readonly callID: string
  readonly destination_number: string
  readonly caller_id_name: string
  readonly caller_id_number: string
  remote_caller_id_number: string
  readonly isIncoming: boolean
  state: VertoState
  /** Nobody is called whom one could not speak to. */
  lacksMicrophone = false
  /** What the other side says. */
  readonly sound = new MediaStream()
  #offer?: string
  #voice?: MediaStream
  #line?: RTCPeerConnection

  constructor(
    private readonly client: VertoClient,
    { callID, number, name, sdp }: NewCall,
  ) {
    const own = client.account.callerNumber
    this.isIncoming = name !== undefined
    this.callID = callID
    this.remote_caller_id_number = number
    this.destination_number = this.isIncoming ? own : number
    this.caller_id_name = name ?? ''
    this.caller_id_number = this.isIncoming ? number : own
    this.state = this.isIncoming ? 'ringing' : 'trying'
    this.#offer = sdp
  }

  get #dialogParams() {
    const { callID, destination_number, caller_id_name, caller_id_number, remote_caller_id_number } = this
    return { callID, destination_number, caller_id_name, caller_id_number, remote_caller_id_number }
  }

  #ask(method: string, params: object = {}) {
    return this.client.request(method, { ...params, dialogParams: this.#dialogParams })
  }

  stands(state: VertoState) {
    if (this.state === 'destroy') return
    this.state = state
    this.client.on.onState(this)
  }

  async dial() {
    await this.#orEnd(async () => {
      const sdp = await this.#makeOffer()
      this.stands('trying')
      await this.#ask('verto.invite', { sdp })
    })
  }

  async answer() {
    try {
      await this.#openMicrophone()
    } catch {
      // It goes on ringing: somebody may allow it now.
      return this.stands('ringing')
    }
    await this.#orEnd(async () => {
      const sdp = this.#offer ? await this.#answerTo(this.#offer) : await this.#makeOffer()
      await this.#ask('verto.answer', { sdp })
      this.stands('active')
    })
  }

  /** The call goes on with somebody else, who offers his own line. */
  async renegotiate(sdp?: string) {
    if (!sdp) return
    await this.#orEnd(async () => void (await this.#ask('verto.answer', { sdp: await this.#answerTo(sdp) })))
  }

  /** What the other side answers to our offer. */
  async accept(sdp: string | undefined, state: VertoState) {
    await this.#orEnd(async () => {
      // Sound may have come before the answer, and is agreed on once.
      if (sdp && this.#line?.signalingState === 'have-local-offer')
        await this.#line.setRemoteDescription({ type: 'answer', sdp })
      if (this.state !== state) this.stands(state)
    })
  }

  async toggleHold() {
    const { holdState } = await this.#ask('verto.modify', { action: 'toggleHold' })
    const isHeld = holdState === 'held'
    // Nobody hears what is said meanwhile, whatever lies between us.
    for (const track of [...(this.#voice?.getTracks() ?? []), ...this.sound.getTracks()]) track.enabled = !isHeld
    this.stands(isHeld ? 'held' : 'active')
  }

  transfer = (destination: string) => this.#ask('verto.modify', { action: 'transfer', destination })
  sendTone = (dtmf: string) => this.#ask('verto.info', { dtmf })
  sendMessage = (msg: object) => this.#ask('verto.info', { msg })

  async hangUp(cause = 'NORMAL_CLEARING') {
    if (this.state === 'destroy') return
    await this.#ask('verto.bye', { cause }).catch(() => {})
    this.ended()
  }

  /** The other side has hung up, or we have. */
  ended() {
    if (this.state === 'destroy') return
    this.client.calls.delete(this.callID)
    this.#line?.close()
    for (const track of this.#voice?.getTracks() ?? []) track.stop()
    this.stands('hangup')
    this.stands('destroy')
  }

  /** A call without a line, or that the server refuses, is over. */
  async #orEnd(work: () => Promise<void>) {
    try {
      await work()
    } catch (error) {
      console.warn(error)
      await this.hangUp('INCOMPATIBLE_DESTINATION')
    }
  }

  async #openMicrophone(): Promise<MediaStream> {
    try {
      // Browsers have none for pages without https.
      this.#voice ??= await navigator.mediaDevices.getUserMedia(microphone)
      this.lacksMicrophone = false
      return this.#voice
    } catch (error) {
      this.lacksMicrophone = true
      throw error
    }
  }

  async #newLine(): Promise<RTCPeerConnection> {
    const voice = await this.#openMicrophone()
    this.#line?.close()
    const line = new RTCPeerConnection()
    this.#line = line
    for (const track of voice.getTracks()) line.addTrack(track, voice)
    // The other side may be gone while nobody could tell us.
    line.onconnectionstatechange = () => {
      if (line.connectionState === 'failed') void this.hangUp()
    }
    line.ontrack = ({ track }) => {
      for (const old of this.sound.getTracks()) this.sound.removeTrack(old)
      this.sound.addTrack(track)
    }
    return line
  }

  async #makeOffer(): Promise<string> {
    const line = await this.#newLine()
    await line.setLocalDescription(await line.createOffer())
    return gathered(line)
  }

  async #answerTo(sdp: string): Promise<string> {
    const line = await this.#newLine()
    await line.setRemoteDescription({ type: 'offer', sdp })
    await line.setLocalDescription(await line.createAnswer())
    return gathered(line)
  }
}

/** The description with all ways to reach us in it: none follow later. */
async function gathered(line: RTCPeerConnection): Promise<string> {
  await new Promise<void>(resolve => {
    if (line.iceGatheringState === 'complete') return resolve()
    line.onicegatheringstatechange = () => line.iceGatheringState === 'complete' && resolve()
    setTimeout(resolve, longestGathering)
  })
  return line.localDescription!.sdp
}
