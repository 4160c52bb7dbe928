// Private fields of widgets that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/ui/widgets/carousel/cell.h"
#include "client/ui/widgets/carousel/fancy_scroll_view.h"
#include "client/ui/widgets/carousel/scroller.h"
#include "client/ui/widgets/charts/upie_chat_graph.h"
#include "client/ui/widgets/lists/uloop_cell.h"
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"
#include "client/ui/widgets/lists/uscroll_rect.h"
#include "client/ui/widgets/lists/uscroll_view_reuse.h"
#include "client/ui/widgets/pages/uscrollview_slide.h"
#include "client/ui/widgets/pages/uswitch_panel.h"
#include "client/ui/widgets/ubutton.h"
#include "client/ui/widgets/ubutton_long.h"
#include "client/ui/widgets/uimage.h"
#include "client/ui/widgets/umirror_mesh.h"
#include "client/ui/widgets/uraw_image.h"
#include "client/ui/widgets/uslider.h"
#include "client/ui/widgets/utext_face.h"
#include "client/ui/widgets/utoggle.h"
#include "client/ui/widgets/utoggle_group.h"

// An entry holds the class, the name that the rules use, and the C++ member behind it. Renaming a
// member changes only the last part; the middle one must keep its exact spelling, or the rules no
// longer find the field.
LUA_FIELD(client::UScrollviewSlide, m_leftPos, leftPos_);
LUA_FIELD(client::UScrollviewSlide, m_rightPos, rightPos_);
LUA_FIELD(client::UScrollviewSlide, m_direction, direction_);
LUA_FIELD(client::UScrollviewSlide, m_posList, posList_);
LUA_FIELD(client::UScrollviewSlide, m_childCache, childCache_);
LUA_FIELD(client::UScrollviewSlide, m_moveProcess, moveProcess_);
LUA_FIELD(client::UScrollviewSlide, m_curIndex, curIndex_);
LUA_FIELD(client::UScrollviewSlide, m_maxIndex, maxIndex_);
LUA_FIELD(client::UScrollviewSlide, m_moveCor, moveCor_);
LUA_FIELD(client::UScrollviewSlide, m_layoutGroup, layoutGroup_);
LUA_FIELD(client::UScrollviewSlide, m_spaceingX, spaceingX_);
LUA_FIELD(client::UScrollviewSlide, m_bMove, move_);
LUA_FIELD(client::UScrollviewSlide, m_bCanMove, canMove_);

// The bare form takes one name for both sides and adds an underscore for the member, as indexIdMap
// of UToggleGroup below stands for indexIdMap_. A member that doesn't follow this pattern needs an
// entry of its own.
LUA_BARE_FIELDS(client::UPieChatGraph, otherAngle, sectorPos, shadowOffsetPos);

LUA_BARE_FIELDS(client::USwitchPanel, count, currentIndex, screenWidth, switchRight, preLoadAction);
// The first letter differs in case between the two names, which the bare form can't express.
LUA_FIELD(client::USwitchPanel, OnShowAction, onShowAction_);

LUA_FIELD(client::Vorn::UI::Cell, Index, dataIndex);
// Here the names have nothing in common, so a search for currIndex in the C++ class won't lead to
// told_; this entry is the link.
LUA_FIELD(client::Vorn::UI::Cell, currIndex, told_);
LUA_FIELD(client::Vorn::UI::Cell, currentPosition, currentPosition_);

LUA_BARE_FIELDS(client::Vorn::UI::FancyScrollView, pool, initialized, currentPosition,
                createCellLuaCall);
LUA_FIELD(client::Vorn::UI::FancyScrollView, ItemsSource, itemsSource_);

// From here to scrollbar the two names differ only in the case of the first letter. Swapping them
// would name a member that the class doesn't have in that spelling.
LUA_FIELD(client::Vorn::UI::Scroller, scrollDirection, ScrollDirection);
LUA_FIELD(client::Vorn::UI::Scroller, movementType, MovementType);
LUA_FIELD(client::Vorn::UI::Scroller, elasticity, Elasticity);
LUA_FIELD(client::Vorn::UI::Scroller, scrollSensitivity, ScrollSensitivity);
LUA_FIELD(client::Vorn::UI::Scroller, inertia, Inertia);
LUA_FIELD(client::Vorn::UI::Scroller, decelerationRate, DecelerationRate);
LUA_FIELD(client::Vorn::UI::Scroller, draggable, Draggable);
LUA_FIELD(client::Vorn::UI::Scroller, scrollbar, Scrollbar);
// The line breaks have no meaning: this is one list for one class, and a new private field with a
// trailing underscore can simply join it.
LUA_BARE_FIELDS(client::Vorn::UI::Scroller, onValueChanged, onSelectionChanged,
                beginDragPointerPosition, scrollStartPosition, prevPosition, currentPosition,
                totalCount, hold, scrolling, dragging, velocity);
LUA_FIELD(client::Vorn::UI::Scroller, autoScrollState, autoScroll_);

LUA_FIELDS(client::Vorn::UI::UButton, lastClickTime, scaleDownTween, scaleUpTween);

LUA_BARE_FIELDS(client::Vorn::UI::UButtonLong, pressStartTime, isPress, isSendPressMsg,
                lastSendTime);
LUA_FIELD(client::Vorn::UI::UButtonLong, m_onLongPress, onLongPress);

// The member has no trailing underscore, so the bare form, which would look for dataIndex_,
// doesn't fit.
LUA_FIELD(client::Vorn::UI::ULoopCell, dataIndex, dataIndex);

// createCellLuaCall is also listed for FancyScrollView and UScrollViewReuse. Each entry belongs to
// its own class, so a change to one of them leaves the others as they are.
LUA_BARE_FIELDS(client::Vorn::UI::ULoopScrollRectBase, usingCells, createCellLuaCall, totalCount,
                lastCount, itemTypeStart, itemTypeEnd, isShowDownGroup, fadeLayoutTween, initOffect,
                deletedItemTypeStart, deletedItemTypeEnd);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_setContentCom, setContentCom_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_ContentSpacing, contentSpacing_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_GridLayout, gridLayout_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_ContentConstraintCount, contentConstraintCount_);
// The members from here on come with and without a trailing underscore: m_Content stands for
// content, but m_Dragging for dragging_. The name that the rules use doesn't tell which, so check
// the class before adding an entry.
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_Content, content);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_Horizontal, horizontal);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_Vertical, vertical);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_MovementType, movementType);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_Elasticity, elasticity);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_Inertia, inertia);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_DecelerationRate, decelerationRate);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_ScrollSensitivity, scrollSensitivity);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_Viewport, viewport);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_HorizontalScrollbar, horizontalScrollbar);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_VerticalScrollbar, verticalScrollbar);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_HorizontalScrollbarVisibility,
          horizontalScrollbarVisibility);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_VerticalScrollbarVisibility,
          verticalScrollbarVisibility);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_HorizontalScrollbarSpacing,
          horizontalScrollbarSpacing);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_VerticalScrollbarSpacing,
          verticalScrollbarSpacing);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_OnValueChanged, onValueChanged);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_ContentBounds, contentBounds_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_ViewBounds, viewBounds_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_Velocity, velocity);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_Dragging, dragging_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_PrevPosition, prevPosition_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_PrevContentBounds, prevContentBounds_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_PrevViewBounds, prevViewBounds_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_HasRebuiltLayout, hasRebuiltLayout_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_commitReBuild, commitReBuild_);
// The member names are shorter than those of the rules here, and the next three entries, too,
// can't be derived by dropping the prefix.
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_PointerStartLocalCursor, pointerStart_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_ContentStartPosition, contentStart_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_HSliderExpand, horizontalExpands_);
LUA_FIELD(client::Vorn::UI::ULoopScrollRectBase, m_VSliderExpand, verticalExpands_);

LUA_FIELDS(client::Vorn::UI::UScrollRect, banScrollDrag, banNewGuideDrag, lastHorizontal,
           lastVertical);
// The member move_ of UScrollviewSlide, listed above for m_bMove, is a different one. Only class
// and name together identify a field.
LUA_FIELD(client::Vorn::UI::UScrollRect, m_Coroutine, move_);

LUA_BARE_FIELDS(client::Vorn::UI::UScrollViewReuse, bInit, scrollRect, cells, cellData,
                createCellLuaCall, deleteIndex, curEscapeScale, escapeScaleSpeed, fadeLayoutTween,
                trackChildData, targetChildObserve, bAutoNaviChild);
LUA_FIELD(client::Vorn::UI::UScrollViewReuse, moveingCoroutine, moveing_);

LUA_FIELD(client::Vorn::UI::UReuseCell, dataIndex, dataIndex);

LUA_FIELDS(client::Vorn::UI::USlider, tweener, lastDragTime);
LUA_FIELD(client::Vorn::UI::USlider, bInitValue, bInitValue_);

// This names the stored state that ShowState, PlayEffect and MayPlay read, not the isOn function.
// The look follows the field only when those methods run.
LUA_FIELD(client::Vorn::UI::UToggle, m_IsOn, m_IsOn);
LUA_FIELD(client::Vorn::UI::UToggle, m_Group, m_Group);
// tweenControls is the list that PlayTweens goes through, and cullMask holds the bits that
// EraseElement sets and ResetElement clears. Any bit left in it counts as culled.
LUA_BARE_FIELDS(client::Vorn::UI::UToggle, tweenControls, rootManifest, cullMask);
LUA_FIELD(client::Vorn::UI::UToggle, _lastClickTime, lastClickTime_);

// SetAllTogglesOff holds this field at true while it runs, so rules that read it from a listener
// then see true, whatever the group's own setting is.
LUA_FIELD(client::Vorn::UI::UToggleGroup, m_AllowSwitchOff, m_AllowSwitchOff);
// indexIdMap leads from a toggle's id to its number, not from number to toggle, and is emptied
// whenever the group fills itself again.
LUA_BARE_FIELDS(client::Vorn::UI::UToggleGroup, playMoveTween, indexIdMap);
// These are weak references in the order of the tree, and some may be gone, since only
// Registered() leaves those out of its copy.
LUA_FIELD(client::Vorn::UI::UToggleGroup, m_Toggles, toggles_);

LUA_FIELD(client::Vorn::UI::UImage, m_SpriteName, m_SpriteName);
LUA_FIELD(client::Vorn::UI::UImage, m_SpriteAtlas, m_SpriteAtlas);
// The underscore moves from the front to the back, which the bare form wouldn't do.
LUA_FIELD(client::Vorn::UI::UImage, _lastSpriteName, lastSpriteName_);

// The file opens no namespace, so each class is written out in full, here with the inner Effects.
LUA_FIELD(client::Vorn::UI::Effects::UMirrorMesh, m_MirrorType, m_MirrorType);
LUA_FIELD(client::Vorn::UI::Effects::UMirrorMesh, m_IsReversed, m_IsReversed);

// The names share no word that would lead from one to the other, so both need to be looked up
// here.
LUA_FIELD(client::Vorn::UI::URawImage, imageNativeFlag, needNativeSize_);
LUA_FIELD(client::Vorn::UI::URawImage, lastMaterial, lastMaterial_);

LUA_BARE_FIELDS(client::Vorn::UI::UText, isLayoutSizeDirty, origin, defaultGradient);
LUA_FIELD(client::Vorn::UI::UText, m_HorizontalFit, m_HorizontalFit);
LUA_FIELD(client::Vorn::UI::UText, m_VerticalFit, m_VerticalFit);
// From here the auto names lose their prefix and suffix in the class. Each pair is written out,
// since no rule turns one into the other.
LUA_FIELD(client::Vorn::UI::UText, bScalseAutoSize, scaleFits_);
LUA_FIELD(client::Vorn::UI::UText, m_fontSize_auto, autoFontSize_);
LUA_FIELD(client::Vorn::UI::UText, m_enableWrap_auto, autoWraps_);
LUA_FIELD(client::Vorn::UI::UText, m_privot_auto, autoPivot_);
LUA_FIELD(client::Vorn::UI::UText, m_h_align_auto, autoAlign_);

LUA_FIELD(client::Vorn::UI::UTextFace, _nowTexture, nowTexture_);
// Unlike nowTexture_ above, these three members keep the leading underscore, so both names are the
// same.
LUA_FIELD(client::Vorn::UI::UTextFace, _offsetX, _offsetX);
LUA_FIELD(client::Vorn::UI::UTextFace, _offsetY, _offsetY);
LUA_FIELD(client::Vorn::UI::UTextFace, _scale, _scale);
