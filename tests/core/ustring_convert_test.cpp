/*
 * Checks how text becomes numbers, bools, lists, vectors and enum members, and which text is
 * refused. Single values are read strictly and throw std::invalid_argument, whereas the list
 * functions pass over empty items and the search in braces passes over what is no number. The enum
 * cases also fix the wording of the messages.
 */
#include "client/core/text/ustring_convert.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The values leave gaps, and the type has only 8 bits, so that an index can be wrong both by
// falling between members and by being too large for the type.
enum class Grade : uint8_t { Low = 1, High = 4 };
BOOST_DESCRIBE_ENUM(Grade, Low, High)

template <class Function>
std::string FailureOf(Function&& function) {
  // Gives the message of the failure, or an empty text if nothing was thrown. An exception of
  // another type passes through and fails the test.
  try {
    function();
  } catch (const std::invalid_argument& failure) {
    return failure.what();
  }
  return "";
}

}  // namespace

TEST(UStringConvert, ReadsValues) {
  // Spaces around a number and a leading plus are accepted, but a text keeps its spaces.
  EXPECT_EQ(UStringConvert::StringToValue<int>(" +12 "), 12);
  EXPECT_EQ(UStringConvert::StringToValue<float>("-1.5e2"), -150);
  EXPECT_EQ(UStringConvert::StringToValue<uint64_t>("18446744073709551615"), UINT64_MAX);
  EXPECT_TRUE(UStringConvert::StringToValue<bool>("True"));
  EXPECT_EQ(UStringConvert::StringToValue<std::string>(" a "), " a ");
  // The last of these is a proper number but too large for an int, and must not be cut to fit.
  for (std::string wrong : {"", " ", "1.5", "1x", "+-1", "99999999999"}) {
    EXPECT_THROW(UStringConvert::StringToValue<int>(wrong), std::invalid_argument) << wrong;
  }

  // StringToBool reads a number and takes 1 as true and -2 as false. It refuses the word that
  // StringToValue<bool> accepts.
  EXPECT_TRUE(UStringConvert::StringToBool("1"));
  EXPECT_FALSE(UStringConvert::StringToBool("-2"));
  EXPECT_ANY_THROW(UStringConvert::StringToBool("true"));
}

TEST(UStringConvert, ReadsLists) {
  EXPECT_THAT(UStringConvert::StringToValueList<int>("1,,2,", ','), ElementsAre(1, 2));
  EXPECT_THAT(UStringConvert::StringToValueList<int>("", ','), IsEmpty());
  EXPECT_THAT(UStringConvert::StringToStringList(";a; b", ';'), ElementsAre("a", " b"));
  // Items after the third are ignored, but fewer than three throw.
  EXPECT_EQ(UStringConvert::StringToVector3("1;2;3.5;4", ';'), engine::Vec3(1, 2, 3.5f));
  EXPECT_THROW(UStringConvert::StringToVector3("1;2", ';'), std::out_of_range);
}

TEST(UStringConvert, FindsNumbersInBraces) {
  // Only a number that fills its braces counts, so {x} and {} are passed over without an error.
  EXPECT_THAT(UStringConvert::StringToCodeParams("deal {12.5} then {-3}{+4.} {x} {}"),
              ElementsAre(12.5f, -3, 4));
  EXPECT_THAT(UStringConvert::StringToCodeParams("12"), IsEmpty());
}

TEST(UStringConvert, FindsEnumMembers) {
  EXPECT_EQ(UStringConvert::IndexToEnum<Grade>(4), Grade::High);
  EXPECT_EQ(UStringConvert::IndexToEnum<Grade>("1"), Grade::Low);
  EXPECT_EQ(UStringConvert::NameToEnum<Grade>("High"), Grade::High);
  // 257 cut to 8 bits would be 1, which is Low. The index must therefore be compared before it is
  // narrowed.
  EXPECT_EQ(FailureOf([] { UStringConvert::IndexToEnum<Grade>(257); }),
            "Enum Grade is not defined index 257");
  EXPECT_EQ(FailureOf([] { UStringConvert::NameToEnum<Grade>("high"); }),
            "Enum Grade is not defined name high");
}

TEST(UStringConvert, ReplacesWrittenOutControlCharacters) {
  // The input is a raw string, so its backslashes are real characters. The pairs for return, line
  // feed and tab are replaced, while "\x" and the single backslash at the end stay.
  EXPECT_EQ(UStringConvert::ReplaceSpecialChar(R"(a\r\nb\t\x\)"), "a\r\nb\t\\x\\");
}
