#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/ui/text.h"

namespace client {

// The subtitles of one video in one language, in the order in which they show.
class SubtitleConfig : public engine::Record {
 public:
  struct Subtitle {
    float appearTime = 0;  // seconds from the start of the video to the subtitle
    float duration = 0;
    std::string text;  // the subtitle with escapes: "\n" is a line break
  };

  std::string Exprot() const;  // all subtitles in a row, to see which characters a font needs

  Ref<engine::Font> fontAsset;
  std::vector<Subtitle> subtitles;
  BOOST_DESCRIBE_CLASS(SubtitleConfig, (engine::Record), (fontAsset, subtitles), (), ())
};
BOOST_DESCRIBE_STRUCT(SubtitleConfig::Subtitle, (), (appearTime, duration, text))

}  // namespace client
