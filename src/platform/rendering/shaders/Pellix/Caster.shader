// What the sun sees of things that throw a shadow: only how far away they are.

[pass]
void main() {}
