#pragma once

// What scene objects tell the user interface of their rectangles.
namespace engine {

class Transform;

namespace detail {

// A rectangle has another size than before.
void rectangleResized(Transform& place);
// A rectangle lies elsewhere around its pivot.
void pivotMoved(Transform& place);
// A rectangle below this parent came, went, was switched or took another place among its siblings.
void childrenChanged(Transform& parent);
// An object hangs on another parent, or on none.
void parentChanged(Transform& place);

// Changes whenever any object gets another parent, so that whoever remembers something of the
// objects above one knows when to look again.
inline unsigned treeVersion = 1;

}  // namespace detail
}  // namespace engine
