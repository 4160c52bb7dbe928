#include "client/core/text/number_form.h"

#include <algorithm>

namespace client {
namespace {

bool IsDigitPlace(char letter) { return letter == '0' || letter == '#'; }

// The length of the text in quotes, or of the backslash and its character, that begins at this
// place; 0 when none does.
size_t LiteralAt(std::string_view form, size_t at) {
  if (at + 1 >= form.size()) return 0;
  if (form[at] == '\\') return 2;
  if (form[at] != '\'' && form[at] != '"') return 0;
  size_t end = form.find(form[at], at + 1);
  return end == form.npos ? 0 : end + 1 - at;
}

}  // namespace

std::string_view NumberForm::SectionFor(std::string_view form, double number) {
  std::vector<std::string_view> sections;
  for (size_t begin = 0, i = 0; i <= form.size(); i += std::max<size_t>(LiteralAt(form, i), 1)) {
    if (i < form.size() && form[i] != ';') continue;
    sections.push_back(form.substr(begin, i - begin));
    begin = i + 1;
  }
  size_t wanted = number < 0 ? 1 : number == 0 ? 2 : 0;
  return wanted < sections.size() && !sections[wanted].empty() ? sections[wanted] : sections[0];
}

NumberForm::NumberForm(std::string_view form) {
  constexpr std::string_view perMille = "\u2030";
  bool isAfterPoint = false;
  int commas = 0;  // commas since the last digit before the point
  for (size_t i = 0; i < form.size(); ++i) {
    char letter = form[i];
    if (size_t length = LiteralAt(form, i)) {
      bool isQuoted = letter != '\\';
      end_ += form.substr(i + 1, length - 1 - isQuoted);
      i += length - 1;
    } else if (IsDigitPlace(letter)) {
      if (!isAfterPoint) hasThousands_ |= std::exchange(commas, 0) > 0;
      (isAfterPoint ? after_ : places_).push_back({std::exchange(end_, ""), letter == '0'});
    } else if (letter == '.' && !isAfterPoint) {
      isAfterPoint = true;
      if (places_.empty()) places_.push_back({std::exchange(end_, ""), false});
    } else if (letter == ',') {
      commas += !isAfterPoint && !places_.empty();
    } else {
      if (letter == '%') shift_ += 2;
      if (form.substr(i).starts_with(perMille)) shift_ += 3;
      end_ += letter;
    }
  }
  shift_ -= 3 * commas;
  // Before the point, all digits after the first needed one are needed, too; after the point, all
  // digits before the last needed one.
  auto isNeeded = [](const Place& place) { return place.isNeeded; };
  for (auto i = std::ranges::find_if(places_, isNeeded); i != places_.end(); ++i)
    i->isNeeded = true;
  for (auto i = after_.rbegin(), last = std::find_if(i, after_.rend(), isNeeded);
       last != after_.rend(); ++last) {
    last->isNeeded = true;
  }
}

std::string NumberForm::WholePart(const std::string& digits) const {
  std::string text;
  size_t left = digits == "0" ? 0 : digits.size(), shown = 0;
  auto add = [&](char digit) {
    if (hasThousands_ && shown > 0 && shown % 3 == 0) text.insert(0, ",");
    text.insert(0, 1, digit);
    ++shown;
  };
  for (size_t i = places_.size(); i-- > 0;) {
    if (left > 0) {
      add(digits[--left]);
    } else if (places_[i].isNeeded) {
      add('0');
    }
    // The first place of the form holds all digits that are left.
    while (i == 0 && left > 0) add(digits[--left]);
    text.insert(0, places_[i].before);
  }
  return text;
}

std::string NumberForm::Fraction(const std::string& digits) const {
  size_t shown = digits.find_last_not_of('0') + 1;
  std::string text;
  for (size_t i = 0; i < after_.size(); ++i) {
    if (i < shown || after_[i].isNeeded) text += after_[i].before + digits[i];
  }
  return text.empty() ? "" : "." + text;
}

std::string NumberForm::Fill(const Decimal& number) const {
  return (number.negative ? "-" : "") + WholePart(number.whole) + Fraction(number.fraction) + end_;
}

}  // namespace client
