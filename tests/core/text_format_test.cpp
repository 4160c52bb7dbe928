/*
 * Pins down how values become text and how placeholders with an index, a width and a format are
 * filled. ToText covers plain values, and FormatText takes a list of arguments and either gives
 * the whole text or throws BadFormat. The tables of cases are the specification: a change of one
 * digit or sign in the output shows there.
 */
#include "client/core/text/text_format.h"

#include <gtest/gtest.h>

#include <limits>

namespace client {
namespace {

// The gap at 2 gives the test a value without a name, which is written as its number.
enum class Season { Spring = 1, Autumn = 3 };
BOOST_DESCRIBE_ENUM(Season, Spring, Autumn)
class Thing : public Object {};

TEST(ToText, WritesEachKindOfValue) {
  const std::pair<Value, std::string> cases[] = {
      {none, ""},
      {true, "True"},
      {uint8_t{200}, "200"},
      {std::numeric_limits<int64_t>::min(), "-9223372036854775808"},
      {std::numeric_limits<uint64_t>::max(), "18446744073709551615"},
      {0.1f, "0.1"},
      {1.0f, "1"},
      {1.0f / 3, "0.3333333"},
      {1.0 / 3, "0.333333333333333"},
      {1e10f, "1E+10"},
      {0.00001, "1E-05"},
      {-0.0, "0"},
      {-std::numeric_limits<float>::infinity(), "-Infinity"},
      {Season::Autumn, "Autumn"},
      {static_cast<Season>(2), "2"},
      {engine::Vec3{1, 2.5f, -3}, "(1, 2.5, -3)"},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(ToText(value), text);
  // Only the end is compared, so the class name may have its namespace in front.
  EXPECT_TRUE(ToText(New<Thing>()).ends_with("Thing"));
}

TEST(FormatText, FillsPlaceholders) {
  struct Case {
    std::string format;
    Args args;
    std::string text;
  };
  const Case cases[] = {
      {"{1} lost {0} and {1}", {7, "Anna"}, "Anna lost 7 and Anna"},
      {"{{{0}}}", {1}, "{1}"},
      {"[{0,5}] [{0,-5}] [{0,1}]", {"abc"}, "[  abc] [abc  ] [abc]"},
      {"[{0,3}]", {"\u00e9"}, "[  \u00e9]"},
      {"{0,6:f1}|{1,5:f1}", {16.64f, 60.0f}, "  16.6| 60.0"},
      {"{0:N2} {1:N} {2:N0}", {1234567.891, -1234, 999.5}, "1,234,567.89 -1,234.00 1,000"},
      {"{0:F2} {1:F2} {2:F0} {3:F1}", {0.125, 1.005, 2.5, -0.04}, "0.13 1.01 3 0.0"},
      {"{0:F2} {1:F3} {2:F2}", {9.999f, 0.0006, 0.0001}, "10.00 0.001 0.00"},
      {"{0:F2} {1:N0}", {0, 1e20}, "0.00 100,000,000,000,000,000,000"},
      {"{0:D3} {1:X} {2:x4} {3:X}", {-7, 255, 255, int8_t{-1}}, "-007 FF 00ff FF"},
      {"{0:00}:{1:00} {2:000}", {5, 7, -12}, "05:07 -012"},
      {"{0:0.0} {1:0.##} {1:0.00} {2:#.##}", {2.5, 1.2, 0.5}, "2.5 1.2 1.20 .5"},
      {"{0:#,##0} {1:#,##0} {0:#,##0.0}", {1234567, 0}, "1,234,567 0 1,234,567.0"},
      {"{0:0%} {1:0.0%} +{2:0%}", {0.25, 0.125f, 2}, "25% 12.5% +200%"},
      {"{0:+0;-0;none} {1:+0;-0;none} {2:+0;-0;none} {1:(0)}", {5, -3, 0}, "+5 -3 none -(3)"},
      {"{0:0 km} {1:00-00}", {1.5, 1234}, "2 km 12-34"},
      {"{0:0,K} {0:#,##0,K} {0:0,,.0M} {0:0.0,}", {1234567}, "1235K 1,235K 1.2M 1234567.0"},
      {"{0:P0} {0:P} {0:p1} {0:0\u2030}", {0.25}, "25% 25.00% 25.0% 250\u2030"},
      {"{0:.00} {0:#.#} {1:.00} {0:Lv.0}", {12.5, 0.5}, "12.50 12.5 .50 Lv12.5"},
      {"{0:0\\%} {0:0.0'0 km'} {0:0\"%;\"}", {25}, "25% 25.00 km 25%;"},
      {"{0:Lv0} {0:x0} {0:yes;no;none} {1:yes;no;none} {2:up;;none}",
       {7, -1, 0},
       "Lv7 7 yes no none"},
      {"{0:+0;-0;none} {1:+0;-0}", {0.3, -0.3}, "none +0"},
      {"{0:G} {1:G3} {1:E2} {2:e1} {0:R}",
       {2.5, 1234.5, 0.05},
       "2.5 1.23E+03 1.23E+003 5.0e-002 2.5"},
      {"{0:D2}:{1:X}", {5.0, 255.0}, "05:FF"},
      {"{0:N2}", {"text"}, "text"},
      {"{0}", {none}, ""},
  };
  for (const Case& c : cases) EXPECT_EQ(FormatText(c.format, c.args), c.text) << c.format;
}

TEST(FormatText, RefusesPlaceholdersThatDontFit) {
  // One argument is given, so index 1 is already out of range.
  for (const char* format : {"{1}", "{", "}", "{0", "{}", "{x}", "{-1}", "{0;2}", "{0,}", "{0:Q}",
                             "{0:N-1}", "{0:D200}", "{99999999999}", "{0,99999999}", "a } b"}) {
    EXPECT_THROW(FormatText(format, {7}), BadFormat) << format;
  }
  // D takes a double only if it is whole: 5.0 passes above as 05.
  EXPECT_THROW(FormatText("{0:D}", {7.5}), BadFormat);
}

}  // namespace
}  // namespace client
