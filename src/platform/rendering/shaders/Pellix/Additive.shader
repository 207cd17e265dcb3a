// Fire, sparks and light: they only add to what lies behind.
queue transparent
blend add
cull off
depth read
texture _MainTex 1
color _Color 1

[pass]
void main() {
  vec4 color = texture(_MainTex, Coordinates) * Tint * _Color;
  FragmentColor = color;
}
