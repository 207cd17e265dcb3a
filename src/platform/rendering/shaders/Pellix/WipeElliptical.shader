// A picture that a growing circle uncovers or takes away.
// _travel runs from -_thickness, where everything lies ahead of the edge, to 1, where nothing does.
queue transparent
blend alpha
cull off
depth off
texture _input_tex 0
float _thickness 0.1
float _travel 0
float _from_alpha 1
float _to_alpha 0
float _cx 0.5
float _cy 0.5
float _aspect 1

[pass]
void main() {
  // From 0 in the centre to 1 in the corner that is furthest from it.
  vec2 center = vec2(_cx, _cy);
  vec2 corner = vec2(center.x < 0.5 ? 1.0 : 0.0, center.y < 0.5 ? 1.0 : 0.0);
  vec2 shape = vec2(_aspect, 1.0);
  float way = length((Coordinates - center) * shape) / length((corner - center) * shape);
  float ahead = clamp((way - _travel) / _thickness, 0.0, 1.0);
  float alpha = mix(_from_alpha, _to_alpha, ahead);
  FragmentColor = vec4(texture(_input_tex, Coordinates).rgb, alpha);
}
