#pragma once
#include "client/core/lua/value.h"

namespace client {

// Thrown for a format text whose placeholders don't fit its values.
struct BadFormat : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The text of a value as logs and labels show it: floats with up to 7 significant digits, doubles
// with up to 15, True or False, an enum's name, nothing for none.
std::string ToText(const Value& value);

// Fills the placeholders "{number}", "{number,width}" and "{number:form}" of a format text. A width
// pads with spaces, on the right when negative. Forms, for numbers only: N and F with a number of
// decimals (2 without), N with commas between thousands; D and X with a least number of digits, for
// integers. Others show how the number looks: "00", "0.0", "#,##0", "0%" (number_form.h). "{{" and
// "}}" stand for single braces. Throws BadFormat.
std::string FormatText(std::string_view format, const Args& args);

}  // namespace client
