export const salesSettingsMethods = {}

export const salesSettingsPublications = {}
