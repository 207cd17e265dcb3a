// Draws things that throw a shadow into the shadow map, which only holds depths.

[pass]
void main() {}
