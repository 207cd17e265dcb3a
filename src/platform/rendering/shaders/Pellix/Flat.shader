// Pictures and texts on a canvas, clipped to the rectangle Extra: left, bottom, right and top in
// the space of their mesh.
queue transparent
blend alpha
cull off
depth off
texture _MainTex 1
color _Color 1

[pass]
void main() {
  // Chooses the mipmap by the direction that is shrunk less. By the other direction, a squeezed
  // slice would get a level so small that its neighbours in the atlas show through.
  vec2 texel = Coordinates * vec2(textureSize(_MainTex, 0));
  float level = log2(max(min(length(dFdx(texel)), length(dFdy(texel))), 0.001));
  if (any(lessThan(Point.xy, Extra.xy)) || any(greaterThan(Point.xy, Extra.zw))) discard;
  FragmentColor = textureLod(_MainTex, Coordinates, level) * Tint * _Color;
}
