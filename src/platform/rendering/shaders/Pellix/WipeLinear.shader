// A picture that a straight edge uncovers or takes away.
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
float _cos_sum 1
float _sin_sum 0
float _xedge 0
float _yedge 0

[pass]
void main() {
  // From 0 in the corner where the edge starts to 1 in the opposite one.
  float way = dot(Coordinates - vec2(_xedge, _yedge), vec2(_cos_sum, _sin_sum));
  float ahead = clamp((way - _travel) / _thickness, 0.0, 1.0);
  float alpha = mix(_from_alpha, _to_alpha, ahead);
  FragmentColor = vec4(texture(_input_tex, Coordinates).rgb, alpha);
}
