// Stands in where a shader is missing or damaged: nobody overlooks it.
cull off

[vertex]
void main() { gl_Position = ViewProjection * vec4(PlaceInWorld(Position), 1.0); }

[fragment]
void main() { FragmentColor = vec4(1.0, 0.0, 1.0, 1.0); }
