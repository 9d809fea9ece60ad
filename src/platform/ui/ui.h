#pragma once

// The user interface. Rectangles and canvases:
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/canvas_renderer.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/ui_behaviour.h"

// Graphics:
#include "platform/ui/clipper.h"
#include "platform/ui/font.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "platform/ui/maskable_graphic.h"
#include "platform/ui/mesh_effect.h"
#include "platform/ui/mesh_text.h"
#include "platform/ui/text.h"
#include "platform/ui/vertex_helper.h"

// Layout:
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/linear_layout_group.h"

// Pointer and keyboard events:
#include "platform/ui/event_data.h"
#include "platform/ui/event_handlers.h"
#include "platform/ui/event_system.h"
#include "platform/ui/execute_events.h"
#include "platform/ui/input_module.h"
#include "platform/ui/raycaster.h"

// Widgets:
#include "platform/ui/button.h"
#include "platform/ui/dropdown.h"
#include "platform/ui/input_field.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/scrollbar.h"
#include "platform/ui/selectable.h"
#include "platform/ui/slider.h"
#include "platform/ui/toggle.h"

// Immediate interface:
#include "platform/ui/gui.h"
