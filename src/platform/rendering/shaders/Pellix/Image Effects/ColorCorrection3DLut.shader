// Replaces each colour by the one that a cube of colours holds in its place.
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
