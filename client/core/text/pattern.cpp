// Searches UTF-8 text with PCRE2 and resolves backslash escapes. The constructor compiles an
// expression once, and the matching methods run it through Match, which answers a view into the
// searched text. The unit width has to be defined before pcre2.h is included, since it chooses the
// library's 8-bit functions.
#define PCRE2_CODE_UNIT_WIDTH 8
#include "client/core/text/pattern.h"

#include <pcre2.h>

#include <optional>
#include <stdexcept>
#include <string_view>

#include "client/core/text/utf16.h"

namespace client {
namespace {

std::optional<std::string_view> Match(const pcre2_code* code, std::string_view text, size_t from,
                                      uint32_t options) {
  // One pair of offsets is enough, since only the whole match is read and no groups.
  std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> match(
      pcre2_match_data_create(1, nullptr), pcre2_match_data_free);
  auto* units = reinterpret_cast<PCRE2_SPTR>(text.data());
  int found = pcre2_match(code, units, text.size(), from, options, match.get(), nullptr);
  // 0 is a match, too: PCRE2 answers it when the expression has groups that don't fit into the
  // single pair.
  if (found < 0) return {};
  const size_t* ends = pcre2_get_ovector_pointer(match.get());
  return text.substr(ends[0], ends[1] - ends[0]);
}

}  // namespace

Pattern::Pattern(const std::string& expression, Case letters) {
  uint32_t options = PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF;
  if (letters == AnyCase) options |= PCRE2_CASELESS;
  int failure = 0;
  size_t place = 0;
  code_.reset(pcre2_compile(reinterpret_cast<PCRE2_SPTR>(expression.data()), expression.size(),
                            options, &failure, &place, nullptr),
              pcre2_code_free);
  if (!code_) throw std::invalid_argument("Not a regular expression: " + expression);
}

bool Pattern::Matches(const std::string& text) const {
  return Match(code_.get(), text, 0, 0).has_value();
}

bool Pattern::MatchesWhole(const std::string& text) const {
  // Anchoring both ends lets the matcher try other branches, so that "a|ab" fits all of "ab".
  return Match(code_.get(), text, 0, PCRE2_ANCHORED | PCRE2_ENDANCHORED).has_value();
}

std::vector<std::string> Pattern::FindAll(const std::string& text) const {
  std::vector<std::string> all;
  for (size_t at = 0; at <= text.size();) {
    // Empty matches are refused, since they would leave `at` where it is and the loop would not
    // end. "a*" finds just "aa" in "baa".
    auto found = Match(code_.get(), text, at, PCRE2_NOTEMPTY);
    if (!found) break;
    all.emplace_back(*found);
    at = found->data() + found->size() - text.data();
  }
  return all;
}

std::string Pattern::Unescape(const std::string& text) {
  constexpr std::u16string_view letters = u"abefnrtv", meanings = u"\a\b\x1b\f\n\r\t\v";
  // UTF-16, since a code such as \u4e2d is that of a 16-bit unit.
  std::u16string escaped = ToUtf16(text), plain;
  for (size_t i = 0; i < escaped.size(); ++i) {
    // A backslash at the very end stays as it is.
    if (escaped[i] != u'\\' || i + 1 == escaped.size()) {
      plain += escaped[i];
      continue;
    }
    char16_t letter = escaped[++i];
    size_t digits = letter == u'u' ? 4 : letter == u'x' ? 2 : 0;
    size_t known = letters.find(letter);
    if (digits > 0) {
      std::string code = FromUtf16(escaped.substr(i + 1, digits));
      plain += static_cast<char16_t>(std::stoi(code, nullptr, 16));
      i += digits;
    } else {
      // A letter without a meaning of its own stands for itself, so \. gives a point.
      plain += known == letters.npos ? letter : meanings[known];
    }
  }
  return FromUtf16(plain);
}

}  // namespace client
