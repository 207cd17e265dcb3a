// Replaces each colour by its entry in a 3D lookup table.
cull off
depth off
texture _MainTex 0
volume _LutTex 0.5
float _Scale 1
float _Offset 0

[pass]
void main() {
  vec4 color = texture(_MainTex, Coordinates);
  FragmentColor = vec4(texture(_LutTex, color.rgb * _Scale + _Offset).rgb, color.a);
}
