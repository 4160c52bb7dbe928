/*
 * Joins the texts of the subtitles in list order, with nothing between them; an empty list gives
 * an empty string.
 */
#include "client/ui/panels/subtitle_config.h"

#include "engine/base/record.h"

namespace client {

std::string SubtitleConfig::Exprot() const {
  LUA_METHOD(Exprot);
  std::string all;
  for (const Subtitle& subtitle : subtitles) all += subtitle.text;
  return all;
}

REGISTER_TYPE(SubtitleConfig);

}  // namespace client
