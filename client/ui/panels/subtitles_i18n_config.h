#pragma once
#include "client/ui/panels/subtitle_config.h"

namespace client {

// The subtitles of one video in all their languages.
class SubtitlesI18NConfig : public engine::Record {
 public:
  enum class I18NType : uint8_t {
    zh_CN,
    zh_TW,
    en,
    ar,
    de,
    es,
    fr,
    hi,
    id,
    it,
    ja,
    ko,
    ms,
    pl,
    pt_BR,
    ru,
    th,
    tr,
    vi,
    tl,
    po,
    op
  };
  BOOST_DESCRIBE_NESTED_ENUM(I18NType, zh_CN, zh_TW, en, ar, de, es, fr, hi, id, it, ja, ko, ms, pl,
                             pt_BR, ru, th, tr, vi, tl, po, op)
  struct SubtitleI18N {
    I18NType subtitleLanguage = I18NType::zh_CN;
    Ref<SubtitleConfig> subtitleConfig;
  };

  // The subtitles in English, whatever the device's language; else those in the fallback language;
  // else none.
  Ref<SubtitleConfig> GetSubtitleByLocalDevice() const;

  I18NType fallBackLanguage = I18NType::zh_CN;
  std::vector<SubtitleI18N> subtitles;
  BOOST_DESCRIBE_CLASS(SubtitlesI18NConfig, (engine::Record), (fallBackLanguage, subtitles), (), ())
};
BOOST_DESCRIBE_STRUCT(SubtitlesI18NConfig::SubtitleI18N, (), (subtitleLanguage, subtitleConfig))

}  // namespace client
