// Pictures and texts on a canvas, clipped to a rectangle in the space of their mesh: left, bottom,
// right and top.
queue transparent
blend alpha
cull off
depth off
texture _MainTex 1
color _Color 1

[pass]
void main() {
  if (any(lessThan(Point.xy, Extra.xy)) || any(greaterThan(Point.xy, Extra.zw))) discard;
  FragmentColor = texture(_MainTex, Coordinates) * Tint * _Color;
}
