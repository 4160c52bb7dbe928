#pragma once

// What scene objects tell the user interface of their rectangles.
namespace engine {

class Transform;

namespace detail {

// It has another size than before.
void rectangleResized(Transform& place);
// It lies elsewhere around its pivot.
void pivotMoved(Transform& place);
// A rectangle below it came, went, was switched or took another place among its siblings.
void childrenChanged(Transform& parent);
// It hangs on another parent, or on none.
void parentChanged(Transform& place);

// Another number whenever an object changed its parent: who remembers something of those above it looks
// again.
inline unsigned treeVersion = 1;

}  // namespace detail
}  // namespace engine
