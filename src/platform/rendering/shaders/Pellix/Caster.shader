// What the sun sees of things that throw a shadow: only how far away they are.

[vertex]
void main() { gl_Position = ShadowProjection * vec4(PlaceInWorld(Position), 1.0); }

[fragment]
void main() { FragmentColor = vec4(1.0); }
