// A whole picture as it is.
cull off
depth off
texture _MainTex 0

[vertex]
out vec2 Coordinates;

void main() {
  Coordinates = Coordinate;
  gl_Position = vec4(Position, 1.0);
}

[fragment]
in vec2 Coordinates;

void main() { FragmentColor = texture(_MainTex, Coordinates); }
