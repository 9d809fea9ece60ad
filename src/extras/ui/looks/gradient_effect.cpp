/*
 * Recolours the vertices of a graphic's mesh. A first pass finds their extent along the chosen
 * axis; a second turns each position into a share of that extent, evaluates the gradient there and
 * blends the result with the vertex's colour.
 */
#include "extras/ui/looks/gradient_effect.h"

#include "platform/ui/vertex_helper.h"

namespace game {

void GradientEffect::ModifyMesh(VertexHelper& mesh) {
  if (!IsActive() || mesh.CurrentVertCount() == 0) return;
  float Vector3::* axis;
  switch (Direction) {
    case Directions::Horizontal:
      axis = &Vector3::X;
      break;
    case Directions::Vertical:
      axis = &Vector3::Y;
      break;
    default:
      return;
  }
  float low = std::numeric_limits<float>::infinity(), high = -low;
  for (const UIVertex& vertex : mesh.GetUIVertexStream()) {
    low = std::fmin(low, vertex.Position.*axis);
    high = std::fmax(high, vertex.Position.*axis);
  }
  // If all vertices have the same coordinate, a scale of 0 avoids dividing by zero.
  const float scale = high > low ? 1 / (high - low) : 0;
  for (int i = 0; i < mesh.CurrentVertCount(); ++i) {
    UIVertex vertex;
    mesh.PopulateUIVertex(vertex, i);
    // With an extent from 20 to 120 and no offset, a vertex at 70 gets 0.5.
    float share = (vertex.Position.*axis - low) * scale - Offset;
    vertex.Color = Color32(Blend(vertex.Color, Gradient.Evaluate(share)));
    mesh.SetUIVertex(vertex, i);
  }
}

Color GradientEffect::Blend(const Color& vertex, const Color& gradient) const {
  switch (BlendMode) {
    case BlendModes::Add:
      return vertex + gradient;
    case BlendModes::Multiply:
      return vertex * gradient;
    default:
      return gradient;
  }
}

}  // namespace game
