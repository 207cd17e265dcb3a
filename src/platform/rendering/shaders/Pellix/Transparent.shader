// Glass, smoke, trails: what lies behind shines through.
queue transparent
blend alpha
cull off
depth read
texture _MainTex 1
color _Color 1

[pass]
void main() {
  vec4 color = texture(_MainTex, Coordinates) * Tint * _Color;
  FragmentColor = vec4(AddFog(color.rgb, Place), color.a);
}
