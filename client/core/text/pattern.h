#pragma once
#include <memory>
#include <string>
#include <vector>

struct pcre2_real_code_8;

namespace client {

// A compiled regular expression over UTF-8 text. Letters, digits and cases are Unicode's.
class Pattern {
 public:
  enum Case : int { Exact, AnyCase };
  explicit Pattern(const std::string& expression, Case letters = Exact);

  bool Matches(const std::string& text) const;  // whether the expression fits any part of the text
  bool MatchesWhole(const std::string& text) const;
  std::vector<std::string> FindAll(const std::string& text) const;

  // Replaces the escapes of a text by what they mean: the letters \n by a line break, \u4e2d by a
  // character.
  static std::string Unescape(const std::string& text);

 private:
  std::shared_ptr<const pcre2_real_code_8> code_;
};

}  // namespace client
