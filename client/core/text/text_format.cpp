/*
 * Writes values as text and fills formats whose placeholders look like "{0,8:N2}". Filler splits a
 * format into plain parts and placeholders, and Formatted sends numbers with a form to NumberText
 * and the rest to TextOf, which chooses by the kind of the type and comes back to itself for the
 * fields of a record. Forms with fixed decimals and forms with digit places both pass through
 * Decimal, so they round alike. Unusable formats and forms throw BadFormat.
 */
#include "client/core/text/text_format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "client/core/lua/convert.h"
#include "client/core/text/number_form.h"
#include "client/core/text/utf16.h"
#include "engine/math/math.h"

namespace client {
namespace {

using lua::Kind;
using lua::Type;

// A value in its place, which may be a field of a record.
struct Any {
  // Both members only point elsewhere, so the type and the data must outlive this object.
  const Type& type;
  const void* data;

  bool isInteger() const { return type.kind == Kind::Integer || type.kind == Kind::Enum; }
  bool isFloat() const { return type.kind == Kind::Float || type.kind == Kind::Double; }
  template <class T>
  const T& as() const {
    return *static_cast<const T*>(data);
  }
  int64_t integer() const { return lua::readInteger(type, data); }
  double number() const { return type.kind == Kind::Float ? as<float>() : as<double>(); }
  // How many digits of a float or a double can be trusted.
  int significantDigits() const { return type.kind == Kind::Float ? 7 : 15; }
};

std::string TextOf(const Any& value);

std::string Print(const char* format, int precision, double number) {
  // Callers ask for at most 40 digits. With sign, point and exponent that makes about 48
  // characters, so the text fits. A higher limit needs more room here, since snprintf answers the
  // full length even when it cuts the text.
  char room[64];
  int length = std::snprintf(room, sizeof room, format, precision, number);
  return {room, static_cast<size_t>(length)};
}

std::string NotFiniteText(double number) {
  if (std::isnan(number)) return "NaN";
  return number < 0 ? "-Infinity" : "Infinity";
}

std::string FloatText(const Any& value) {
  double number = value.number();
  if (!std::isfinite(number)) return NotFiniteText(number);
  if (number == 0) return "0";  // negative zero is written as 0, too
  // 15 digits hide the noise of binary fractions: 0.1 + 0.2 gives 0.3. %G changes to powers of ten
  // when the exponent reaches the precision, so a double of 1e15 gives 1E+15.
  return Print("%.*G", value.significantDigits(), number);
}

std::string IntegerText(const Any& value) {
  int64_t integer = value.integer();
  // An unsigned value arrives in an int64_t and is cast back, or its largest 64-bit values would
  // show as negative.
  return value.type.isSigned ? std::to_string(integer)
                             : std::to_string(static_cast<uint64_t>(integer));
}

std::string EnumText(const Any& value) {
  for (const lua::Constant& constant : lua::constantsOf(value.type)) {
    if (constant.value == value.integer()) return constant.name;
  }
  // A number that no constant has, such as a sum of flags, is written as digits.
  return IntegerText(value);
}

std::string RecordText(const Any& value) {
  std::string text;
  for (const lua::Field& field : lua::fieldsOf(value.type)) {
    if (field.fixed) continue;
    // `text` is empty just before the first shown field, which therefore brings the opening
    // bracket: 1 and 2 give "(1, 2)".
    text += (text.empty() ? "(" : ", ") + TextOf({*field.type, field.in(value.data)});
  }
  return text + ")";
}

std::string ObjectText(const Any& value) {
  Ref<Object> object = value.type.with<lua::ReferenceOperations>().read(value.data);
  // A reference to nothing gives an empty text.
  return object ? engine::typeName(typeid(*object)) : "";
}

std::string TextOf(const Any& value) {
  switch (value.type.kind) {
    case Kind::Bool: return value.as<bool>() ? "True" : "False";
    case Kind::Integer: return IntegerText(value);
    case Kind::Enum: return EnumText(value);
    case Kind::Float:
    case Kind::Double: return FloatText(value);
    case Kind::Text: return value.as<std::string>();
    case Kind::Bytes: return engine::toText(value.as<Bytes>());
    case Kind::Record: return RecordText(value);
    case Kind::Object:
    case Kind::Watched: return ObjectText(value);
    case Kind::Value: return ToText(value.as<Value>());
    default: return value.type.name();
  }
}

// Leaves out the last `dropped` digits of a number, rounding half up. Its first digit must be 0.
std::string Rounded(std::string digits, size_t dropped) {
  // The leading 0 takes the last carry: "0996" without its last digit becomes "099", and rounding
  // up turns that into "100".
  size_t kept = digits.size() - dropped;
  bool up = digits[kept] >= '5';
  digits.erase(kept);
  for (size_t i = kept; up && i-- > 0;) {
    up = digits[i] == '9';
    digits[i] = up ? '0' : static_cast<char>(digits[i] + 1);
  }
  return digits;
}

// A number with so many decimals. It is rounded in decimal digits, so that 0.125 gives 0.13 and
// 1.005 gives 1.01. Its point moves to the right by `shift`.
Decimal FloatDecimal(const Any& value, int decimals, int shift) {
  int significant = value.significantDigits();
  // `Print` answers the digits as d.ddde+xx.
  std::string digits = Print("%.*e", significant - 1, std::fabs(value.number()));
  size_t exponentAt = digits.find('e');
  // Adding the shift to the exponent multiplies by a power of ten without another rounding in
  // binary.
  int exponent = std::stoi(digits.substr(exponentAt + 1)) + shift;
  digits = digits[0] + digits.substr(2, exponentAt - 2);

  // For 0.125 with 2 decimals the exponent is -1, so 2 digits are wanted. "0125..." is rounded to
  // "013", which ends as "0" and "13".
  int wanted = exponent + 1 + decimals;  // how many digits are left with these decimals
  // Below 0 the number is too small to round up to the last decimal. At exactly 0 it still may:
  // 0.06 with one decimal gives 0.1.
  if (wanted < 0) {
    digits.clear();
  } else if (wanted < significant) {
    digits = Rounded("0" + digits, static_cast<size_t>(significant - wanted));
  } else {
    digits.append(static_cast<size_t>(wanted - significant), '0');
  }
  digits.erase(0, digits.find_first_not_of('0'));
  // `digits` is empty here when all were zeros, so -0.001 with 2 decimals loses its minus and
  // gives 0.00.
  bool negative = value.number() < 0 && !digits.empty();
  size_t places = static_cast<size_t>(decimals);
  // Zeros in front leave at least one digit before the point.
  if (digits.size() <= places) digits.insert(0, places + 1 - digits.size(), '0');
  size_t point = digits.size() - places;
  return {negative, digits.substr(0, point), digits.substr(point)};
}

Decimal IntegerDecimal(const Any& value, int decimals) {
  std::string digits = IntegerText(value);
  bool negative = digits[0] == '-';
  return {negative, digits.substr(negative), std::string(static_cast<size_t>(decimals), '0')};
}

Decimal DecimalOf(const Any& value, int decimals, int shift) {
  if (value.isFloat()) return FloatDecimal(value, decimals, shift);
  // Without a shift an integer keeps all its digits. With one it goes through a double and is
  // rounded to 15 digits.
  if (shift == 0) return IntegerDecimal(value, decimals);
  const double number = static_cast<double>(value.integer());
  return FloatDecimal({lua::typeOf<double>, &number}, decimals, shift);
}

std::string FixedText(const Any& value, int decimals, bool thousands, int shift = 0) {
  Decimal number = DecimalOf(value, decimals, shift);
  if (thousands) {
    // Commas go in from the right, so that the places still to come don't move: 1234567 becomes
    // 1234,567 and then 1,234,567.
    for (size_t at = number.whole.size(); at > 3;) number.whole.insert(at -= 3, ",");
  }
  std::string text = number.negative ? "-" + number.whole : number.whole;
  return decimals > 0 ? text + "." + number.fraction : text;
}

std::string HexText(const Any& value, bool capitals) {
  uint64_t bits = static_cast<uint64_t>(value.integer());
  // Cuts off the copies of the sign bit, so that -1 in four bytes gives ffffffff. Eight bytes need
  // no mask, and a shift by 64 bits would be undefined.
  if (value.type.size < 8) bits &= (uint64_t{1} << value.type.size * 8) - 1;
  char room[24];
  int length = std::snprintf(room, sizeof room, capitals ? "%lX" : "%lx", bits);
  return {room, static_cast<size_t>(length)};
}

std::string WithLeastDigits(std::string text, int least) {
  // A missing number of digits comes as -1 and counts as 0. The zeros go behind the sign: -5 with
  // 3 digits gives -005.
  size_t sign = text[0] == '-', wanted = static_cast<size_t>(std::max(least, 0));
  if (text.size() - sign < wanted) text.insert(sign, wanted - (text.size() - sign), '0');
  return text;
}

int DigitsOf(std::string_view form) {
  // -1 tells the caller that the form names no number, so that each letter can have its own
  // default.
  if (form.size() == 1) return -1;
  int digits = -1;
  auto [end, error] = std::from_chars(form.data() + 1, form.data() + form.size(), digits);
  if (error != std::errc() || end != form.data() + form.size() || digits < 0 || digits > 99) {
    throw BadFormat("Unknown number form \"" + std::string(form) + "\"");
  }
  return digits;
}

// A number in a form that has a place for each digit.
std::string ShownText(const Any& value, std::string_view form) {
  double number = value.isFloat() ? value.number() : static_cast<double>(value.integer());
  std::string_view section = NumberForm::SectionFor(form, number);
  const NumberForm shown(section);
  Decimal digits = DecimalOf(value, static_cast<int>(shown.Decimals()), shown.Shift());
  constexpr double nothing = 0;
  // A number that rounds to 0 takes the form for 0: 0.3 in "0;-0;none" gives "none". The second
  // call gets a true 0 and so can't come here again.
  if (number != 0 && digits.IsZero()) return ShownText({lua::typeOf<double>, &nothing}, form);
  // A section that begins where the form begins is the first one. There -5 keeps its minus, while
  // "0;(0)" gives "(5)".
  digits.negative &=
      section.data() == form.data();  // the form for negative numbers has its own sign
  return shown.Fill(digits);
}

// A number with so many decimals and a power of ten.
std::string PowerText(double number, int digits, bool capitals) {
  std::string text = Print(capitals ? "%.*E" : "%.*e", digits, number);
  // Skips the letter and the sign. C writes at least two digits of the power and this text has
  // three: 1.5e+03 becomes 1.5e+003.
  size_t power = text.find_first_of("eE") + 2;
  if (text.size() - power < 3) text.insert(power, 1, '0');
  return text;
}

// Whether a form is a letter with a number of digits, such as "N2" or "D3".
bool IsNamedForm(std::string_view form) {
  return std::isalpha(static_cast<unsigned char>(form[0])) != 0 &&
         form.find_first_not_of("0123456789", 1) == form.npos;
}

std::string NumberText(const Any& value, std::string_view form) {
  if (value.isFloat() && !std::isfinite(value.number())) return NotFiniteText(value.number());
  // Named forms are ruled out first, since "N0" holds a 0 that is no digit place.
  if (!IsNamedForm(form) && form.find_first_of("0#;") != form.npos) return ShownText(value, form);
  const int digits = DigitsOf(form), decimals = digits < 0 ? 2 : digits;
  const double number = value.isFloat() ? value.number() : static_cast<double>(value.integer());
  const bool isCapital = std::isupper(static_cast<unsigned char>(form[0])) != 0;
  switch (std::toupper(static_cast<unsigned char>(form[0]))) {
    case 'N': return FixedText(value, decimals, true);
    case 'F': return FixedText(value, decimals, false);
    // The shift of 2 makes hundredths: 0.256 gives 25.60%.
    case 'P': return FixedText(value, decimals, true, 2) + "%";
    case 'E': return PowerText(number, digits < 0 ? 6 : std::min(digits, 40), isCapital);
    case 'R': return TextOf(value);
    case 'G':
      if (digits <= 0) return TextOf(value);
      return Print(isCapital ? "%.*G" : "%.*g", std::min(digits, 40), number);
    case 'D':
    case 'X': {
      // The rules get floats when they divide, so a float may stand for an integer.
      const int64_t whole = value.isFloat() ? engine::toLong(number) : 0;
      // A float with a fraction leaves the switch and throws below: "D3" turns 3.0 into 003 but
      // refuses 3.5.
      if (value.isFloat() && static_cast<double>(whole) != number) break;
      const Any integer = value.isFloat() ? Any{lua::typeOf<int64_t>, &whole} : value;
      bool isHex = form[0] == 'X' || form[0] == 'x';
      return WithLeastDigits(isHex ? HexText(integer, isCapital) : IntegerText(integer), digits);
    }
  }
  throw BadFormat("The form \"" + std::string(form) + "\" doesn't fit a " + value.type.name());
}

std::string Formatted(const Value& value, std::string_view form) {
  if (form.empty() || value.IsNone()) return ToText(value);
  Any any{*value.type(), value.data()};
  // A form has no effect on a value that isn't a number.
  return any.isInteger() || any.isFloat() ? NumberText(any, form) : ToText(value);
}

// Reads one format text from left to right.
class Filler {
 public:
  Filler(std::string_view format, const Args& args) : format_(format), rest_(format), args_(args) {}

  std::string Fill() {
    while (!rest_.empty()) {
      size_t brace = std::min(rest_.find_first_of("{}"), rest_.size());
      result_ += rest_.substr(0, brace);
      rest_.remove_prefix(brace);
      if (rest_.empty()) break;
      // A doubled brace stands for one brace, so "{{0}}" gives "{0}".
      if (rest_.size() > 1 && rest_[0] == rest_[1]) {
        result_ += rest_[0];
        rest_.remove_prefix(2);
      } else {
        FillPlaceholder();
      }
    }
    return std::move(result_);
  }

 private:
  void FillPlaceholder() {
    // The first closing brace ends the placeholder, so a number form can't hold one.
    size_t end = rest_.find('}');
    if (rest_[0] != '{' || end == std::string_view::npos) Fail("has a single brace");
    std::string_view inside = rest_.substr(1, end - 1);
    rest_.remove_prefix(end + 1);

    // "{1,-8:N2}" is read in this order: index 1, width -8, form "N2".
    size_t index = static_cast<size_t>(TakeNumber(inside, false));
    int width = 0;
    if (inside.starts_with(',')) {
      inside.remove_prefix(1);
      width = TakeNumber(inside, true);
    }
    if (!inside.empty() && inside[0] != ':') Fail("has a malformed placeholder");
    if (!inside.empty()) inside.remove_prefix(1);
    if (index >= args_.size()) {
      Fail("asks for value " + std::to_string(index) + " of " + std::to_string(args_.size()));
    }
    AddPadded(Formatted(args_[index], inside), width);
  }

  int TakeNumber(std::string_view& text, bool signedToo) {
    auto skipSpaces = [&] {
      text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    };
    skipSpaces();
    int number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number is widened first, since the absolute value of the smallest int doesn't fit an
    // int. The limit also bounds the padding that a format can ask for.
    if (error != std::errc() || std::abs(int64_t{number}) > 1'000'000 ||
        (number < 0 && !signedToo)) {
      Fail("has a malformed placeholder");
    }
    text.remove_prefix(static_cast<size_t>(end - text.data()));
    skipSpaces();
    return number;
  }

  void AddPadded(const std::string& text, int width) {
    // The width counts 16-bit units instead of bytes, so a Chinese character of three bytes mostly
    // counts as one.
    size_t wanted = static_cast<size_t>(std::abs(width)), length = ToUtf16(text).size();
    std::string padding(wanted > length ? wanted - length : 0, ' ');
    // A positive width moves the text to the right and a negative one to the left. Longer text
    // isn't cut.
    result_ += width > 0 ? padding + text : text + padding;
  }

  [[noreturn]] void Fail(const std::string& what) {
    throw BadFormat("The format \"" + std::string(format_) + "\" " + what);
  }

  std::string_view format_;
  std::string_view rest_;
  const Args& args_;
  std::string result_;
};

}  // namespace

std::string ToText(const Value& value) {
  return value.IsNone() ? "" : TextOf({*value.type(), value.data()});
}

std::string FormatText(std::string_view format, const Args& args) {
  return Filler(format, args).Fill();
}

}  // namespace client
