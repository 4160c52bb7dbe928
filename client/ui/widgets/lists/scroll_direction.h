#pragma once
#include <boost/describe/enum.hpp>

namespace client::Vorn::UI {

// Along which axis a list lies.
enum class ScrollDirection { Vertical, Horizontal };
BOOST_DESCRIBE_ENUM(ScrollDirection, Vertical, Horizontal)

}  // namespace client::Vorn::UI
