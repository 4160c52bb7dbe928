/*
 * Picks one video's subtitles by language in a single pass over the list.
 */
#include "client/ui/panels/subtitles_i18n_config.h"

#include "engine/base/record.h"

namespace client {

Ref<SubtitleConfig> SubtitlesI18NConfig::GetSubtitleByLocalDevice() const {
  LUA_METHOD(GetSubtitleByLocalDevice);
  Ref<SubtitleConfig> found;
  for (const SubtitleI18N& entry : subtitles) {
    // The fallback counts only while nothing is found, but English replaces it wherever it stands
    // in the list.
    bool isFallback = entry.subtitleLanguage == fallBackLanguage && !found;
    if (isFallback || entry.subtitleLanguage == I18NType::en) found = entry.subtitleConfig;
  }
  return found;
}

REGISTER_TYPE(SubtitlesI18NConfig);

}  // namespace client
