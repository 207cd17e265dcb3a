// Stands in where a shader is missing or damaged: nobody overlooks it.
cull off

[pass]
void main() { FragmentColor = vec4(1.0, 0.0, 1.0, 1.0); }
