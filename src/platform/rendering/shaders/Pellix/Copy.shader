// A whole picture as it is.
cull off
depth off
texture _MainTex 0

[pass]
void main() { FragmentColor = texture(_MainTex, Coordinates); }
