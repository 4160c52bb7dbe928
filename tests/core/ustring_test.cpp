/*
 * Checks the small text helpers: filling formats, comparing starts and ends, cutting at a key,
 * changing case and recognising digits. The cases sit mostly at the edges, such as empty text, a
 * missing key or letters beyond ASCII, where callers depend on the exact answer.
 */
#include "client/core/text/ustring.h"

#include <gtest/gtest.h>

using namespace client;

TEST(UString, FillsFormats) {
  EXPECT_EQ(UString::Format("luabyte/{0}.{1}", {"main", 3}), "luabyte/main.3");
  EXPECT_ANY_THROW(UString::Format("", {1}));
}

TEST(UString, ComparesStartsAndEnds) {
  EXPECT_TRUE(UString::StartWithStr("abc", "abc"));
  EXPECT_TRUE(UString::StartWithStr("abc", ""));
  EXPECT_FALSE(UString::StartWithStr("ab", "abc"));
  // A text doesn't count as its own end, though it counts as its own start. Two empty texts are
  // the exception.
  EXPECT_FALSE(UString::EndWithStr("abc", "abc"));
  EXPECT_TRUE(UString::EndWithStr("abc", "bc"));
  EXPECT_TRUE(UString::EndWithStr("abc", ""));
  EXPECT_TRUE(UString::EndWithStr("", ""));
}

TEST(UString, CutsAtAKey) {
  // The third argument keeps the key in the result, and the fourth cuts at its first place instead
  // of its last. TrimString gives the part before the cut and Substring the part after it.
  EXPECT_EQ(UString::Substring("a/b/c", "/", false, true), "b/c");
  EXPECT_EQ(UString::Substring("a/b/c", "/", false, false), "c");
  EXPECT_EQ(UString::Substring("a/b/c", "/", true, false), "/c");
  EXPECT_EQ(UString::TrimString("a/b/c", "/", false, false), "a/b");
  EXPECT_EQ(UString::TrimString("a/b/c", "/", true, false), "a/b/");
  // With an empty key or one that isn't found there is no cut, and the text comes back whole.
  for (std::string key : {"", "x"}) {
    EXPECT_EQ(UString::Substring("abc", key, false, false), "abc");
    EXPECT_EQ(UString::TrimString("abc", key, false, false), "abc");
  }
  // "Ä" takes two bytes in UTF-8 and both must go, or the rest would be invalid text.
  EXPECT_EQ(UString::RemoveFirstChar("Äb"), "b");
  EXPECT_EQ(UString::RemoveFirstChar(""), "");
}

TEST(UString, ChangesTheCaseOfAsciiLettersOnly) {
  // The characters @, [, ` and { lie directly beside the ASCII letters, so a range that is one too
  // wide would change them.
  EXPECT_EQ(UString::ToLowerFast("Models/[ÄB]@Z"), "models/[Äb]@z");
  EXPECT_EQ(UString::ToUpperFast("models/{äb}`z"), "MODELS/{äB}`Z");
  EXPECT_EQ(UString::CharToLower('Q'), u'q');
  EXPECT_EQ(UString::CharToUpper('q'), u'Q');
  EXPECT_THROW(UString::CharToLower(128), std::out_of_range);
}

TEST(UString, KnowsDigitsOfAllScripts) {
  for (std::string number : {"0123", "٣"}) EXPECT_TRUE(UString::IsNumber(number)) << number;
  // The line feed is tested because some regular expressions let "$" match before a final one.
  for (std::string other : {"", "-1", "1.5", "12\n"}) EXPECT_FALSE(UString::IsNumber(other));
}
