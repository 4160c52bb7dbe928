#pragma once
#include <string>
#include <vector>

namespace client {

// A number as plain decimal digits.
struct Decimal {
  bool negative = false;
  std::string whole;
  std::string fraction;

  bool IsZero() const { return (whole + fraction).find_first_not_of('0') == std::string::npos; }
};

// A form that shows how a number looks, such as "00", "0.##", "#,##0" or "0%": each 0 stands for a
// digit, each # for one that is left out at the ends of the number. A comma between digits sets off
// the thousands, one after the last digit leaves three digits out, and a share shows as hundredths.
// Other characters stand where they are, also one of these in quotes or after a backslash.
class NumberForm {
 public:
  explicit NumberForm(std::string_view form);
  // Chooses the part of a form that is for this number. Forms for positive numbers, negative ones
  // and 0 may follow each other, with semicolons between them.
  static std::string_view SectionFor(std::string_view form, double number);

  size_t Decimals() const { return after_.size(); }
  // The number of digits by which the point moves to the right before a number is shown.
  int Shift() const { return shift_; }
  // Writes a number in this form, with as many decimals as it has. The sign comes first.
  std::string Fill(const Decimal& number) const;

 private:
  // One place for a digit in the form, with the text before it.
  struct Place {
    std::string before;
    bool isNeeded;
  };
  std::string WholePart(const std::string& digits) const;
  std::string Fraction(const std::string& digits) const;

  std::vector<Place> places_, after_;  // places for digits, before and after the point
  std::string end_;
  int shift_ = 0;
  bool hasThousands_ = false;
};

}  // namespace client
