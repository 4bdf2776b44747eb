/** No such host exists: whoever types one means the stand-in for that server. */
export const isStandInHost = (host: string) => /\.example\.?$/i.test(host.trim())
