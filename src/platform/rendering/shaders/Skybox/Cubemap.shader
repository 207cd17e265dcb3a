// The sky, from six pictures around the camera. It is drawn on a cube about the eye.
queue sky
cull off
depth read
cubemap _Tex 0.5
color _Tint 0.5
float _Exposure 1
float _Rotation 0

[pass]
void main() {
  float angle = radians(_Rotation);
  vec3 direction = Point;
  direction.xz = mat2(cos(angle), sin(angle), -sin(angle), cos(angle)) * direction.xz;
  // A tint of one half leaves the pictures as they are.
  FragmentColor = vec4(texture(_Tex, direction).rgb * _Tint.rgb * 2.0 * _Exposure, 1.0);
}
